#pragma once

// An entity whose director gives one human whatever orders a test wants. It has no body, and is not saved.

#include "Director/Tovak_Director.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_Human.h"

#include <optional>

class Test_Guide final : public Tovak_ServerEntity_PhysicalObject, private Tovak_Director
{
public:
    Test_Guide() : Mireo_ServerEntity( MIREO_GUID_UNREGISTERED ), Tovak_Director( m_uGuid ) { RemoveFromUpdateList(); }

    void Give( const PuppetStruct& xOrders ) { m_xOrders = xOrders; }
    Tovak_Director* GetSecondaryDirector() const override { return const_cast<Test_Guide*>( this ); }

    std::optional<Mireo_Vector_3> m_xDrive; // keeps him at that velocity whenever he has no task left
    int m_iTimesDone = 0;
    int m_iTimesLost = 0; // he was killed or made inactive

private:
    void Fields( Mireo_RecordCursor& ) override {}
    void Process() override {}

    void GetPuppetInstructions( Tovak_ServerEntity_Human&, PuppetStruct& xInstructions ) override
    {
        xInstructions = std::exchange( m_xOrders, std::nullopt ).value_or( xInstructions );
    }

    void OnPuppetInstructionsDone( uint32_t uGuid ) override
    {
        ++m_iTimesDone;
        if ( Tovak_ServerEntity_Human* const pxHuman = Tovak_ServerEntity_Human::FindByGuid( uGuid ); pxHuman && m_xDrive )
            pxHuman->ApplyToDynamicObject( *m_xDrive );
    }

    bool RequestAttach( uint32_t, int ) override { return true; }
    bool RequestDetach( uint32_t, int ) override
    {
        Give( { .m_uFlags = TOVAK_PUPPET_RELEASE } );
        return true;
    }

    void OnActorHurt( uint32_t ) override {}
    void OnActorKilled( uint32_t uGuid ) override
    {
        ++m_iTimesLost;
        RequestDetach( uGuid, 0 );
    }

    Tovak_Action_Type GetAction( bool ) const override { return {}; }
    bool IsBusy() const override { return false; }

    std::optional<PuppetStruct> m_xOrders; // not yet handed out
};
