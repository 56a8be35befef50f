#pragma once

// A template for each id that the game allows. All are made at once, with their defaults, and never move.

#include "SpecialFX/Mireo_ProjectEffectHooks.h"

#include <algorithm>
#include <vector>

template <class Template> class Mireo_EffectTemplateTable
{
public:
    void Create( std::span<const Mireo_EffectTemplateIDs> axIDs )
    {
        for ( const auto& [uFirst, uLast] : axIDs )
        {
            for ( uint32_t uID = uFirst; uID <= uLast; ++uID )
            {
                m_auIDs.push_back( uID );
                m_axTemplates.emplace_back().m_uID = uID;
            }
        }
    }

    bool IsEmpty() const { return m_auIDs.empty(); }

    Template* GetByID( uint32_t uID )
    {
        return GetBySlot( static_cast<int>( std::ranges::find( m_auIDs, uID ) - m_auIDs.begin() ) );
    }
    Template* GetBySlot( int iSlot ) { return iSlot >= 0 && iSlot < std::ssize( m_auIDs ) ? &m_axTemplates[iSlot] : nullptr; }

private:
    std::vector<uint32_t> m_auIDs;
    std::vector<Template> m_axTemplates;
};
