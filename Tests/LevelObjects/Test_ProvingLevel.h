/*
 * Sets up a level for tests to put entities in and steps it by hand. Load comes first: it installs
 * the hooks and handlers, reads the level file and, unless told otherwise, throws the level's own
 * entities away. Tests then place what they need with Add and AddAt and let time pass with Run.
 * Create and SaveAndLoad build entities from saved records instead, the way a level does.
 */
#pragma once

// The engine with the game's entities in the proving level, but no game: no player, and of the frame only entities and dynamics.

#include "ChunkSystem/Mireo_Chunk_Entity.h"
#include "ChunkSystem/Tovak_Chunk_Loader.h"
#include "Dynamics/Mireo_Dynamic_Extents.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Object/Mireo_ServerEntity_PhysicalObject.h"
#include "Entity/Test_Wiring.h"
#include "Entity/Tovak_Entity_System.h"
#include "Entity/Tovak_Extents.h"
#include "Entity/Tovak_ServerEntity_VolumeTrigger.h"
#include "Game/Tovak_Game_Mode.h"
#include "Shapes/Mireo_Shape_System.h"
#include "SpecialFX/Tovak_SFX_Env_Smoke.h"
#include "Support/Test_Bytes.h"
#include "Support/Test_Engine.h"
#include "Support/Test_GameTemplates.h"
#include "VehicleTracks/Tovak_Vehicle_Tracks.h"

// Bases are built in this order and destroyed in reverse, so the templates and the engine outlive
// the wiring.
class Test_ProvingLevel : private Test_GameTemplates, private Test_Engine, public Test_Wiring
{
protected:
    ~Test_ProvingLevel() override { Tovak_Vehicle_Tracks::FreeTrackData(); }

    // Without entities, unless they are kept.
    void Load( bool bKeepEntities = false )
    {
        // The hooks, chunk loaders and extents handler are set before the file is read, because
        // reading it creates entities. The mode is set here as well, so a test that wants another
        // must set it after Load.
        Tovak_Game_Mode::SetGameModeType( TOVAK_GAME_MODE_SINGLE_PLAYER );
        Tovak_Entity_System::InstallHooks();
        Tovak_Chunk_Loader::Register();
        Mireo_Dynamic_Extents::SetHandler( Tovak_Extents::GetEntityExtents );
        ASSERT_TRUE( Mireo_Chunk_Loaders::LoadFile( "environments\\test.pc" ) );
        Tovak_SFX_Env_Smoke::Reset(); // the level's mist: no game is there to end it
        Mireo_Shape_System::RefreshShapes();
        Mireo_ServerEntity_PhysicalObject::UpdateAllCollisionExtents();
        if ( !bKeepEntities )
            Clear();
    }

    static void Clear()
    {
        Mireo_Entity_System::Reset();
        Mireo_Dynamics_System::DestroyStaticObjectTree();
    }

    template <class T, class... Arguments> static T& Add( Arguments... xArguments )
    {
        // Arguments are passed by value, after a fresh GUID. The caller gets a reference to a heap
        // object, which dies with a delete or a Clear.
        return *new T( Mireo_Entity_System::NextToolsGuid(), xArguments... );
    }

    template <class T> static T& AddAt( const Mireo_Vector_3& xPosition, const char* szShape = nullptr )
    {
        // T needs both SetShape and GetDynamicObject, even where no shape is given, since both
        // calls are compiled either way.
        T& xObject = Add<T>();
        if ( szShape )
            xObject.SetShape( Mireo_CalculateHashID( szShape ) );
        xObject.GetDynamicObject()->SetPosition( xPosition );
        return xObject;
    }

    // Gives the probes that were reached.
    static std::string Run( int iFrames )
    {
        // Triggers are looked at after the entities have had their frame, and the dynamics are
        // updated last, so each round ends with them up to date.
        for ( int iFrame = 0; iFrame < iFrames; ++iFrame )
        {
            Test_EntityWorld::RunFrames( 1 );
            Tovak_ServerEntity_VolumeTrigger::UpdateAll();
            Mireo_Dynamics_System::Update();
        }
        return TakeProbes();
    }

    // As a level's loader does. Marked ones are found too.
    static Mireo_ServerEntity* Create( uint32_t uGuid, uint16_t usClassification, std::span<const uint8_t> aucRecord )
    {
        Mireo_RecordCursor xBody = Mireo_RecordCursor::Reader( aucRecord );
        Mireo_Chunk_Entity::Load( { .m_uTag = Mireo_Chunk_Entity::TAG, .m_auExtra = { uGuid, usClassification } }, xBody );
        return Mireo_Entity_System::s_xServerEntities.FindObject( uGuid, false );
    }

    template <class T> static T& SaveAndLoad( T& xEntity )
    {
        // GUID, class and record are all taken before the delete, because the new entity takes
        // over the same GUID. The old reference is dead afterwards: use the returned one. A record
        // that comes back as another type throws std::bad_cast.
        const uint32_t uGuid = xEntity.GetGuid();
        const uint16_t usClassification = xEntity.GetClassification();
        const std::vector<uint8_t> aucRecord = Test_Save( xEntity );
        delete &xEntity;
        return dynamic_cast<T&>( *Create( uGuid, usClassification, aucRecord ) );
    }
};
