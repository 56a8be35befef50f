/*
 * Holds back the effects of hits in three fixed lists, for gore, decals and impacts, until a flush
 * hands them to their target or to the damage system. The lists share one template: an entry waits
 * in a slot under its target's GUID, and each entry type knows how to deliver itself. Delivery
 * looks the target up again, since it may have gone while the entry waited.
 */
#include "Damage/Tovak_Damage_Cache.h"

#include "Damage/Tovak_Damage_System.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_Human.h"

namespace
{
struct PendingGore
{
    void Deliver( uint32_t uTarget ) const
    {
        if ( Tovak_ServerEntity_Human* const pxHuman = Tovak_ServerEntity_Human::FindByGuid( uTarget ) )
            pxHuman->SetGorePoint( m_iGorePoint );
    }

    int m_iGorePoint = 0;
};

struct PendingDecal
{
    void Deliver( uint32_t ) const { Tovak_Damage_System::SendDecalMessage( m_xDecal ); }

    Tovak_Message_Decal m_xDecal;
};

struct PendingImpact
{
    void Deliver( uint32_t uTarget ) const
    {
        // A target that has gone takes its hits along: they are not the level's.
        Tovak_ServerEntity_PhysicalObject* const pxTarget = Tovak_ServerEntity_PhysicalObject::FindByGuid( uTarget );
        if ( pxTarget || uTarget == Tovak_Damage_Cache::NO_TARGET )
            Tovak_Damage_System::DeliverImpact( pxTarget, m_xImpact, m_bDeliver );
    }

    Tovak_ImpactData m_xImpact;
    bool m_bDeliver = true;
};

template <class Entry, size_t uSIZE> class PendingList
{
public:
    // Takes the first free slot, so slot order need not be the order of arrival. With the list
    // full, the new entry is delivered ahead of those still waiting.
    void Add( uint32_t uTarget, const Entry& xEntry )
    {
        // This GUID marks a free slot, so an entry stored under it would be lost at once.
        if ( uTarget == MIREO_GUID_UNREGISTERED )
            return;
        const auto xFree = std::ranges::find( m_axSlots, MIREO_GUID_UNREGISTERED, &Slot::m_uTarget );
        if ( xFree != m_axSlots.end() )
        {
            *xFree = { uTarget, xEntry };
            return;
        }
        Mireo_DebugPrintf( "Pending cache overflowed\n" ); // any blast in a crowd does that
        xEntry.Deliver( uTarget );
    }

    // Each slot is freed before its delivery, which may add entries and flush again.
    void Flush( uint32_t uTarget )
    {
        for ( Slot& xSlot : m_axSlots )
        {
            if ( xSlot.m_uTarget == MIREO_GUID_UNREGISTERED ||
                 ( uTarget != MIREO_GUID_UNREGISTERED && uTarget != xSlot.m_uTarget ) )
                continue;
            // Working on a copy matters: the delivery may put a new entry into this very slot. An
            // entry added to a later slot is still reached by this pass if it matches; one in an
            // earlier slot waits for the next flush.
            const Slot xDue = std::exchange( xSlot, {} );
            xDue.m_xEntry.Deliver( xDue.m_uTarget );
        }
    }

    const Entry* Find( uint32_t uTarget ) const
    {
        const auto xSlot = std::ranges::find( m_axSlots, uTarget, &Slot::m_uTarget );
        // The unregistered GUID would match a free slot, hence the second test. The pointer leads
        // into the slot, so use it before anything flushes or clears the list.
        return xSlot != m_axSlots.end() && uTarget != MIREO_GUID_UNREGISTERED ? &xSlot->m_xEntry : nullptr;
    }

private:
    struct Slot
    {
        uint32_t m_uTarget = MIREO_GUID_UNREGISTERED; // free
        Entry m_xEntry;
    };

    std::array<Slot, uSIZE> m_axSlots;
};

struct DamageCacheState
{
    PendingList<PendingGore, 5> m_xGore;
    PendingList<PendingDecal, 5> m_xDecals;
    PendingList<PendingImpact, 25> m_xImpacts;
};

DamageCacheState s_xDamageCache;
}

void Tovak_Damage_Cache::Clear()
{
    // Whatever was waiting is dropped, not delivered.
    s_xDamageCache = {};
}

void Tovak_Damage_Cache::AddImpact( uint32_t uTarget, const Tovak_ImpactData& xImpact, bool bDeliver )
{
    s_xDamageCache.m_xImpacts.Add( uTarget, { xImpact, bDeliver } );
}

void Tovak_Damage_Cache::AddDecal( uint32_t uTarget, const Tovak_Message_Decal& xDecal )
{
    s_xDamageCache.m_xDecals.Add( uTarget, { xDecal } );
}

void Tovak_Damage_Cache::AddGorePoint( uint32_t uHuman, int iGorePoint )
{
    if ( iGorePoint >= 0 && iGorePoint < TOVAK_NUM_GORE_POINTS )
        s_xDamageCache.m_xGore.Add( uHuman, { iGorePoint } );
}

void Tovak_Damage_Cache::Flush( uint32_t uTarget )
{
    // Gore goes first, so a human already has its wound when the impact reaches it.
    s_xDamageCache.m_xGore.Flush( uTarget );
    s_xDamageCache.m_xDecals.Flush( uTarget );
    s_xDamageCache.m_xImpacts.Flush( uTarget );
}

const Tovak_ImpactData* Tovak_Damage_Cache::FindWaitingImpact( uint32_t uTarget )
{
    const PendingImpact* const pxPending = s_xDamageCache.m_xImpacts.Find( uTarget );
    return pxPending ? &pxPending->m_xImpact : nullptr;
}
