/*
 * Moves a local game between the running world and blocks in memory. One optional object holds the
 * blocks and the record of what the players bring along; it lives from Initialise to Shutdown, and
 * for as long the chunk writer and reader here are hooked into the general save code. A quick save
 * is written to a spare block and swapped in once it has succeeded; a quick load clears the world,
 * restarts the players and then reads the chunks one by one. Restart and continuity blocks are
 * both written from the brought-along record and read back into it, and StoreRestartData applies
 * it to the players. SetLoadRequest reads that record and notes which kind of load is wanted; the
 * loading itself is left to other calls.
 */
#include "LoadAndSave/Tovak_Core_Save_Data.h"

#include "Camera/Tovak_Camera_System.h"
#include "Core/Mireo_Assert.h"
#include "Director/Tovak_Director_Vehicle.h"
#include "Entity/Player/Tovak_PlayerConsoles.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_LoadEnvironment.h"
#include "Game/Tovak_Mission_State.h"
#include "Game/Tovak_Mission_System.h"
#include "LoadAndSave/Mireo_LoadAndSave.h"
#include "LoadAndSave/Mireo_SaveBlock.h"
#include "LoadAndSave/Tovak_ContinuityData.h"
#include "LoadAndSave/Tovak_Save_Game.h"
#include "Los/Tovak_Space_Partitioning_ObjectMap.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Scoring/Tovak_Score_System.h"
#include "Sound/Mireo_MetaMusic_System.h"
#include "Sound/Mireo_Music.h"
#include "Sound/Tovak_Sound.h"
#include "SpecialFX/Mireo_FullScreenSFX_System.h"
#include "SpecialFX/Tovak_SpecialFX.h"

namespace
{
constexpr int SAVES_TEXT_NOT_LOADED = 610;
constexpr int SAVES_TEXT_SAVE_NOT_READ = 611;
constexpr float SAVES_MUSIC_FADE_SECONDS = 1.0f;
constexpr uint32_t SAVES_MOMENT_CHUNK_TAG = Mireo_ChunkTag( "smom" );
// The highest version that Saves_MomentFields accepts. Version 0 has neither the looping flag nor
// the position of the music.
constexpr uint32_t SAVES_MOMENT_VERSION = 1;

constexpr uint32_t SAVES_EDITION_CHUNK_TAG = Mireo_ChunkTag( "sedn" ); // of its level

// The kinds that IsWhole is told to expect in a block. A new kind needs a case in
// Saves_ReadGameChunk too, where an unknown tag makes the reading fail.
constexpr uint32_t s_auGameChunkTags[] = { Tovak_Game_Server::CHUNK_TAG,    Tovak_Game_Client::CHUNK_TAG,
                                           Tovak_Mission_State::CHUNK_TAG,  Tovak_ContinuityData::CHUNK_TAG,
                                           Tovak_Save_Game::INFO_CHUNK_TAG, SAVES_MOMENT_CHUNK_TAG,
                                           SAVES_EDITION_CHUNK_TAG };

struct Saves_Blocks
{
    Mireo_SaveBlock m_xQuickSave;
    Mireo_SaveBlock m_xRestart;
    Mireo_SaveBlock m_xContinuity;
    Mireo_SaveBlock m_xNextQuickSave; // is written, and changes places with the first when it is whole
    // Source of the restart and continuity blocks, and target when one of them, or the continuity
    // chunk of a quick save, is read.
    Tovak_ContinuityData m_xBroughtAlong;
};
std::optional<Saves_Blocks> s_xSaves;

bool Saves_CheckBlocks()
{
    return MIREO_VERIFY( s_xSaves, "No save block" );
}

bool Saves_HoldsData( const Mireo_SaveBlock& xBlock )
{
    return xBlock.GetSize() > static_cast<int>( MIREO_FILE_SIGNATURE_SIZE );
}

// The music that went on and the lines that were being read: the level has called for them only once. Reading brings them back.
bool Saves_MomentFields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = xRecord.Version( SAVES_MOMENT_VERSION );
    if ( !MIREO_VERIFY( uVersion <= SAVES_MOMENT_VERSION, "Unrecognised chunk version" ) )
        return false;

    // Taken from what plays now, which is what a save writes. On reading, the fields overwrite
    // these copies, and no music is touched until the whole chunk has been read.
    Mireo_MusicCue xMusic = Mireo_Music::GetCue();
    Mireo_MetaMusicCue xMetaMusic = Mireo_MetaMusic_System::GetCue();
    xRecord.Field( xMusic.m_uTrack );
    if ( uVersion > 0 )
    {
        xRecord.Flag( xMusic.m_bLooping );
        xRecord.Field( xMusic.m_fPosition );
    }
    else
    {
        xMusic = { xMusic.m_uTrack, true }; // the only music that it kept, from its beginning
    }
    xRecord.Field( xMetaMusic );
    // Neither a count nor a GUID is stored here: the game that reads must have as many players as
    // the one that wrote, and in the same order.
    for ( const auto& pxPlayer : Tovak_Game_Core::GetPlayers() )
        xRecord.Field( pxPlayer->GetConsoles() );
    // A chunk that was cut short must not start music from a half-read cue.
    if ( xRecord.HasFailed() )
        return false;

    if ( xRecord.IsReading() && xMusic.m_uTrack != 0 )
        Mireo_Music::Play( xMusic, SAVES_MUSIC_FADE_SECONDS );
    if ( xRecord.IsReading() )
        Mireo_MetaMusic_System::Resume( xMetaMusic );
    return true;
}

// Writes the project's own chunks, called through the hook. The first one that fails ends the
// chain, and the block is then incomplete, which is one reason why QuickSave works in a spare
// block.
bool Saves_WriteGameChunks( Mireo_SaveBlock& xBlock )
{
    return Tovak_Game_Server::WriteChunk( xBlock ) && Tovak_Game_Client::WriteChunk( xBlock ) &&
           std::ranges::all_of( Tovak_Game_Core::GetPlayers(),
                                [&]( const auto& pxPlayer ) { return pxPlayer->WriteEntityRecord( xBlock ); } ) &&
           xBlock.AddChunk( SAVES_MOMENT_CHUNK_TAG, 0, Saves_MomentFields ) &&
           xBlock.AddChunk( SAVES_EDITION_CHUNK_TAG, 0,
                            []( Mireo_RecordCursor& xRecord ) { xRecord.Field( Tovak_LoadEnvironment::s_aucEdition ); } ) &&
           Tovak_Mission_State::WriteChunk( xBlock ) &&
           s_xSaves->m_xBroughtAlong.WriteChunk( xBlock, Tovak_Game_Mode::GetGameOptions() );
}

bool Saves_ReadGameChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    switch ( xHeader.m_uTag )
    {
    case Tovak_Game_Server::CHUNK_TAG: return Tovak_Game_Server::ReadChunk( xBody );
    case Tovak_Game_Client::CHUNK_TAG: return Tovak_Game_Client::ReadChunk( xBody );
    case Tovak_Mission_State::CHUNK_TAG: return Tovak_Mission_State::ReadChunk( xBody );
    // Also puts the saved difficulty into the options of the running game.
    case Tovak_ContinuityData::CHUNK_TAG: return s_xSaves->m_xBroughtAlong.ReadChunk( xBody, Tovak_Game_Mode::GetGameOptions() );
    case SAVES_MOMENT_CHUNK_TAG: return Saves_MomentFields( xBody );
    case SAVES_EDITION_CHUNK_TAG: // the request has looked at it
    case Tovak_Save_Game::INFO_CHUNK_TAG: return true;
    default: MIREO_FAIL( "Error: Unknown chunk type." ); return false;
    }
}

// A save without an edition chunk counts as one of another edition, so its world is not used.
bool Saves_IsOfTodaysLevel( const Mireo_SaveBlock& xWorld, int eMission )
{
    std::optional<Mireo_RecordCursor> xEdition = Mireo_LoadAndSave::FindChunk( xWorld.GetBytes(), SAVES_EDITION_CHUNK_TAG );
    return xEdition && xEdition->Read<Mireo_MD5Digest>() == Tovak_LoadEnvironment::GetEdition( eMission );
}

// From a restart or continuity block. It needs no running game.
bool Saves_ReadContinuity( const Mireo_SaveBlock& xBlock, Tovak_ContinuityData& xData, Tovak_Game_Mode_Data& xGame )
{
    // The header below is read without checks of its own, so a block that is empty or not whole is
    // turned away here. A size smaller than the header would make the unsigned subtraction wrap
    // round.
    if ( !Saves_HoldsData( xBlock ) || !Mireo_LoadAndSave::IsWhole( xBlock.GetBytes(), s_auGameChunkTags ) )
        return false;

    Mireo_RecordCursor xStream = Mireo_RecordCursor::Reader( xBlock.GetBytes() );
    xStream.Skip( MIREO_FILE_SIGNATURE_SIZE );
    const auto xHeader = xStream.Read<Mireo_ChunkHeader>();
    // The stored size counts the header too. Only the first chunk is read, so the continuity chunk
    // has to stand first in the block.
    Mireo_RecordCursor xBody = xStream.SubCursor( xHeader.m_uSize - Mireo_ChunkHeader::SIZE );
    return MIREO_VERIFY( xHeader.m_uTag == Tovak_ContinuityData::CHUNK_TAG, "Error: Unknown chunk type." ) &&
           xData.ReadChunk( xBody, xGame );
}

// Builds the stream in a block of its own, so that a failed write leaves xBlock as it was. The old
// contents go with xNew.
bool Saves_StoreContinuity( Mireo_SaveBlock& xBlock )
{
    Mireo_SaveBlock xNew;
    if ( !s_xSaves->m_xBroughtAlong.WriteChunk( xNew, Tovak_Game_Mode::GetGameOptions() ) || !xNew.AddEndMark() )
        return false;

    std::swap( xBlock, xNew );
    return true;
}

// A player without a body counts as dead. With no players at all the answer is true.
bool Saves_AreLocalPlayersAlive()
{
    return std::ranges::all_of( Tovak_Game_Core::GetPlayers(), []( const auto& pxPlayer ) {
        const Tovak_ServerEntity_Player* const pxBody = Tovak_ServerEntity_Player::FindByGuid( pxPlayer->GetGuid() );
        return pxBody && !pxBody->IsDestroyed();
    } );
}

void Saves_ClearWorld()
{
    Mireo_LoadAndSave::PrepareForLoad();
    Tovak_SpecialFX::Restart();
    Mireo_FullScreenSFX_System::CancelFade(); // of a cutscene: it would hold
    // Without a fade, and before any chunk is read: the saved music is started later by
    // Saves_MomentFields, and a stop after that would silence it.
    Mireo_Music::Stop( 0.0f );
    if ( Tovak_Score_System::IsServerRunning() )
        Tovak_Score_System::ResetServer();
    if ( Tovak_Score_System::IsClientRunning() )
        Tovak_Score_System::ResetClient();
    Tovak_Sound::ResetAudibleSounds();
    Tovak_Game_Core::RepeatFirstFrame();
}

// The last step on the world in both StoreRestartData and LoadQuickSave, when the players have
// been restarted and the saved data has been applied.
void Saves_SettleWorld()
{
    Tovak_Mission_System::ReloadMissionData();
    Tovak_Space_Partitioning_ObjectMap::Clear();
    Tovak_Director_Vehicle::ResetStatics();
}

// He keeps looking the way that his new body has told him.
void Saves_RestartPlayer( Tovak_PlayerEntity& xPlayer )
{
    // A copy, and the camera system is asked for again after Restart, because it may be missing or
    // replaced at either moment. A player who had none before gets a default view.
    const Tovak_View xView = xPlayer.GetCameraSystem() ? xPlayer.GetCameraSystem()->m_xView : Tovak_View{};
    xPlayer.Restart();
    if ( Tovak_Camera_System* const pxCamera = xPlayer.GetCameraSystem() )
        pxCamera->m_xView = xView;
}
}

// ---- The blocks

void Tovak_Core_Save_Data::Initialise()
{
    // A second call keeps the blocks that exist; emplace would throw away the saves in them.
    if ( !MIREO_VERIFY( !s_xSaves, "Quick save block not null" ) )
        return;

    s_xSaves.emplace();
    // Set after the blocks exist, because both hooks use s_xSaves without a check. Shutdown goes
    // the other way round and takes the hooks away first.
    Mireo_LoadAndSave::s_xProjectHooks = { .m_pfnWriteChunks = Saves_WriteGameChunks, .m_pfnReadChunk = Saves_ReadGameChunk };
}

void Tovak_Core_Save_Data::Shutdown()
{
    Mireo_LoadAndSave::s_xProjectHooks = {};
    s_xSaves.reset();
}

Mireo_SaveBlock* Tovak_Core_Save_Data::GetQuickSaveBlock()
{
    // The address stays good until Shutdown, but what is found there changes: QuickSave and
    // AdoptBlocks swap contents into the same object.
    return Saves_CheckBlocks() ? &s_xSaves->m_xQuickSave : nullptr;
}

Mireo_SaveBlock* Tovak_Core_Save_Data::GetRestartBlock()
{
    return Saves_CheckBlocks() ? &s_xSaves->m_xRestart : nullptr;
}

Mireo_SaveBlock* Tovak_Core_Save_Data::GetContinuityBlock()
{
    return Saves_CheckBlocks() ? &s_xSaves->m_xContinuity : nullptr;
}

// Without blocks this does nothing and reports nothing, unlike the getters. The other two resets
// and HasQuickSave are as quiet.
void Tovak_Core_Save_Data::ResetQuickSaveBlock()
{
    if ( s_xSaves )
        s_xSaves->m_xQuickSave.Reset();
}

void Tovak_Core_Save_Data::ResetRestartBlock()
{
    if ( s_xSaves )
        s_xSaves->m_xRestart.Reset();
}

void Tovak_Core_Save_Data::ResetContinuityBlock()
{
    if ( s_xSaves )
        s_xSaves->m_xContinuity.Reset();
}

bool Tovak_Core_Save_Data::HasQuickSave()
{
    return s_xSaves && Saves_HoldsData( s_xSaves->m_xQuickSave );
}

// Tests both blocks before it exchanges either. The restart block is read in full into a trial
// record and a trial game that are then thrown away; the world is only checked for being a whole
// stream of known chunks. After true, the caller's blocks hold what was kept here before.
bool Tovak_Core_Save_Data::AdoptBlocks( Mireo_SaveBlock& xRestart, Mireo_SaveBlock* pxQuickSave, Tovak_Game_Mode_Type eMode )
{
    Tovak_ContinuityData xTrial;
    Tovak_Game_Mode_Data xTrialGame( eMode );
    if ( !Saves_CheckBlocks() || !Saves_ReadContinuity( xRestart, xTrial, xTrialGame ) ||
         ( pxQuickSave && !Mireo_LoadAndSave::IsWhole( pxQuickSave->GetBytes(), s_auGameChunkTags ) ) )
        return false;

    std::swap( s_xSaves->m_xRestart, xRestart );
    // Without a world the earlier quick save stays in its block. HasQuickSave therefore doesn't
    // tell what kind of game was adopted; SetLoadRequest goes by the kind in the save's info.
    if ( pxQuickSave )
        std::swap( s_xSaves->m_xQuickSave, *pxQuickSave );
    return true;
}

// ---- From the world

bool Tovak_Core_Save_Data::QuickSave()
{
    if ( !Saves_CheckBlocks() || !Tovak_Game_Core::IsStarted() || Tovak_Mission_State::IsMissionEnding() ||
         !Saves_AreLocalPlayersAlive() || IsPlayerFalling() )
        return false;

    // The spare may still hold the quick save before last, or the rest of one that failed. Until
    // the swap below, each failure leaves the current quick save as it was.
    s_xSaves->m_xNextQuickSave.Reset();
    if ( !Mireo_LoadAndSave::SaveEntities( s_xSaves->m_xNextQuickSave ) )
        return false;

    std::swap( s_xSaves->m_xQuickSave, s_xSaves->m_xNextQuickSave );
    return true;
}

bool Tovak_Core_Save_Data::IsPlayerFalling()
{
    return std::ranges::any_of( Tovak_Game_Core::GetPlayers(), []( const auto& pxPlayer ) {
        const Tovak_ServerEntity_Player* const pxBody = Tovak_ServerEntity_Player::FindByGuid( pxPlayer->GetGuid() );
        return pxBody && pxBody->IsFalling();
    } );
}

void Tovak_Core_Save_Data::CaptureContinuity()
{
    if ( Saves_CheckBlocks() )
        s_xSaves->m_xBroughtAlong.Capture();
}

// Leaves a record without players and with TOVAK_MISSION_NULL as its next mission.
void Tovak_Core_Save_Data::ClearContinuity()
{
    if ( Saves_CheckBlocks() )
        s_xSaves->m_xBroughtAlong = {};
}

bool Tovak_Core_Save_Data::StoreContinuityInContinuityBlock()
{
    return Saves_CheckBlocks() && Saves_StoreContinuity( s_xSaves->m_xContinuity );
}

bool Tovak_Core_Save_Data::StoreContinuityInRestartBlock()
{
    return Saves_CheckBlocks() && Saves_StoreContinuity( s_xSaves->m_xRestart );
}

// ---- Into the world

bool Tovak_Core_Save_Data::ReloadWorld()
{
    Saves_ClearWorld();
    return Tovak_Game_Server::RestartMission();
}

bool Tovak_Core_Save_Data::StoreRestartData()
{
    if ( !Saves_CheckBlocks() )
        return false;

    for ( const auto& pxPlayer : Tovak_Game_Core::GetPlayers() )
        Saves_RestartPlayer( *pxPlayer );
    // After the restart, so that the record is laid over the fresh players, and before the block
    // is written: Apply drops a record of another mission, and the restart block must then hold
    // none either.
    s_xSaves->m_xBroughtAlong.Apply();
    Saves_SettleWorld();
    return StoreContinuityInRestartBlock();
}

// Nothing reaches the players yet, as the record waits for StoreRestartData. The stored difficulty
// goes into the current game's options at once.
bool Tovak_Core_Save_Data::LoadRestartBlock()
{
    return Saves_CheckBlocks() &&
           Saves_ReadContinuity( s_xSaves->m_xRestart, s_xSaves->m_xBroughtAlong, Tovak_Game_Mode::GetGameOptions() );
}

bool Tovak_Core_Save_Data::LoadQuickSave()
{
    if ( !HasQuickSave() )
        return false;

    // From here on there is no way back to the old world, so whatever can be refused cheaply is
    // refused above.
    Saves_ClearWorld();
    // Before the chunks are read, since Saves_MomentFields puts the saved consoles into these same
    // players.
    for ( const auto& pxPlayer : Tovak_Game_Core::GetPlayers() )
        pxPlayer->Restart();

    s_bRestoring = true;
    const bool bRead = Mireo_LoadAndSave::ReadChunks( s_xSaves->m_xQuickSave.GetBytes(), Saves_ReadGameChunk );
    // Lowered before the result is looked at, so that a failed load doesn't leave it raised.
    s_bRestoring = false;
    // A stream that reads without error is still refused if it leaves a local player dead or
    // without a body.
    if ( !bRead || !MIREO_VERIFY( Saves_AreLocalPlayersAlive(), "The save holds no living body for a player" ) )
    {
        Tovak_Menu_System::QueueNotice( SAVES_TEXT_NOT_LOADED, SAVES_TEXT_SAVE_NOT_READ );
        return false;
    }

    Saves_SettleWorld();
    return true;
}

// ---- The request

bool Tovak_Core_Save_Data::SetLoadRequest( const Tovak_Save_Game_Info& xInfo, Tovak_Game_Mode_Data& xGame )
{
    bool bInGame = xInfo.m_eKind == TOVAK_SAVE_IN_GAME;
    // Saves_ReadContinuity stands last because it is the first step that changes anything, namely
    // the record and the difficulty in xGame. A new reason to refuse a request belongs in front of
    // it.
    if ( !( bInGame ? HasQuickSave() : xInfo.m_eKind == TOVAK_SAVE_INTERMISSION ) ||
         !Tovak_Mission_System::IsMission( xInfo.m_iMission ) || !Saves_CheckBlocks() ||
         !Saves_ReadContinuity( s_xSaves->m_xRestart, s_xSaves->m_xBroughtAlong, xGame ) )
        return false;

    // Say a save from the middle of the current mission is asked for, and its level has changed
    // since: the flag becomes true, bInGame false, and the state below
    // TOVAK_LOAD_RESTART_THIS_MISSION. A save made between missions sets the flag to false.
    s_bLevelHasChanged = bInGame && !Saves_IsOfTodaysLevel( s_xSaves->m_xQuickSave, xInfo.m_iMission );
    bInGame = bInGame && !s_bLevelHasChanged;
    s_eLoadMission = xInfo.m_iMission;
    // No game is running whose mission would have to end first, so RequestLoad is not called.
    if ( !Tovak_Game_Core::IsStarted() )
    {
        s_eLoadState = bInGame ? TOVAK_LOAD_IN_GAME_FROM_FRONT_END : TOVAK_LOAD_RESTART_FROM_FRONT_END;
        return true;
    }

    if ( xInfo.m_iMission == Tovak_Mission_System::GetCurrentMission() )
        s_eLoadState = bInGame ? TOVAK_LOAD_IN_GAME_THIS_MISSION : TOVAK_LOAD_RESTART_THIS_MISSION;
    else
        s_eLoadState = bInGame ? TOVAK_LOAD_IN_GAME_OTHER_MISSION : TOVAK_LOAD_RESTART_OTHER_MISSION;
    Tovak_Mission_State::RequestLoad();
    return true;
}

// s_bLevelHasChanged is left alone, because the player may not have been told yet. The next
// accepted request sets it anew.
void Tovak_Core_Save_Data::ClearLoadRequest()
{
    s_eLoadState = TOVAK_LOAD_NONE;
    s_eLoadMission = TOVAK_MISSION_NULL;
}
