#pragma once

// A level's meshes of one kind, found by the name of their skin.

#include "Core/Mireo_NameTree.h"

#include <array>
#include <span>

template <class Mesh, int CAPACITY> class Mireo_NamedMeshTable
{
public:
    bool IsFull() const { return m_iCount == CAPACITY; }

    // There must be room, and the name must be new.
    Mesh& Add( const char* szName )
    {
        int iIndex = MIREO_INVALID_HANDLE;
        m_xIndices.Find( szName, true, iIndex );
        ++m_iCount;
        return m_axMeshes[iIndex];
    }

    const Mesh* Find( const char* szName ) const
    {
        const int iIndex = m_xIndices.Find( szName );
        return iIndex != MIREO_INVALID_HANDLE ? &m_axMeshes[iIndex] : nullptr;
    }

    std::span<const Mesh> GetPlaces() const { return m_axMeshes; } // the free ones too: they are empty

private:
    Mireo_NameTree m_xIndices{ CAPACITY };
    std::array<Mesh, CAPACITY> m_axMeshes;
    int m_iCount = 0;
};
