#pragma once

// One soldier's mind and those whom it has to do with, on a server that shows nothing.

#include "Ai/Tovak_AI_Hearing.h"
#include "Ai/Tovak_AI_Mind.h"
#include "Ai/Tovak_AI_Vision.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Options.h"
#include "Soldiers/Test_Yard.h"

class Test_Mind : public Test_Yard
{
protected:
    using Player = Tovak_ServerEntity_Player;

    ~Test_Mind() override
    {
        Tovak_Sound::ResetAudibleSounds();
        Tovak_AI_Hearing::End();
        Tovak_Game_Options::GetModeOptions( Tovak_Game_Mode::GetGameOptions() ).m_xDifficultyOptions = {};
    }

    // Facing +z.
    static Player& AddPlayer( const Mireo_Vector_3& xFeet )
    {
        Player& xPlayer = *new Player( MIREO_GUID_PLAYER_START );
        xPlayer.SetPositionAndDirection( xFeet, { 0, 0, 1 } );
        return xPlayer;
    }

    static Soldier& AddEnemy( const Mireo_Vector_3& xFeet )
    {
        Soldier& xEnemy = AddSoldier( xFeet );
        xEnemy.m_eTeam = TOVAK_TEAM_RUSSIAN;
        return xEnemy;
    }

    static Tovak_AI_Memory& GetMemory( const Soldier& xSoldier ) { return *xSoldier.GetAISystem()->GetMemory(); }
    static Tovak_AI_Mind& GetMind( const Soldier& xSoldier ) { return *xSoldier.GetAISystem()->GetMind(); }

    // Where the player is.
    static void Tell( const Soldier& xSoldier, const Player& xPlayer, Tovak_AI_RecordKind eHow = TOVAK_AI_RECORD_HINT )
    {
        GetMemory( xSoldier ).AddStimulus( xPlayer.GetGuid(), xPlayer.GetPosition(), eHow );
    }
};
