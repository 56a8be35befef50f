#pragma once

// Finds handles by names, in any letter case; null is the empty name. Where the handles come from: Mireo_HandleTree.
// A tree that ignores extensions compares up to and including the last dot: "wall.dds" is "WALL.tga" and "wall.", but not "wall".
// Main thread only.

#include "Core/Mireo_CharString.h"
#include "Core/Mireo_HandleTree.h"

struct Mireo_NameTreeNode
{
    uint32_t m_uOrder;
    int m_iHandle;            // the owner may change it
    Mireo_CharString m_xName; // as it was first given
};

class Mireo_NameTree : public Mireo_HandleTree<Mireo_NameTreeNode>
{
public:
    enum class Extension
    {
        Compare,
        Ignore
    };

    explicit Mireo_NameTree( Extension eExtension = Extension::Ignore ) : m_eExtension( eExtension ) {}
    explicit Mireo_NameTree( int iCapacity ) : Mireo_HandleTree( iCapacity ) {} // ignores extensions

    // True, and the handle, when the name was there. Else bAdd adds a copy and gives its new handle: MIREO_INVALID_HANDLE, with a
    // report, beyond the capacity. Without bAdd the handle is left alone.
    bool Find( const char* szName, bool bAdd, int& iHandle );
    int Find( const char* szName ) const; // MIREO_INVALID_HANDLE when it isn't there

    bool Remove( const char* szName, int& iHandle );             // the handle stays in use
    bool RemoveAndFreeHandle( const char* szName );              // only with a capacity
    bool Rename( const char* szOldName, const char* szNewName ); // keeps the handle; false without the old name or with the new

    // These walk the whole tree and allocate: for loading. Nodes stay where they are until a name is added or removed.
    Mireo_NameTreeNode* FindNodeByHandle( int iHandle );
    std::vector<Mireo_NameTreeNode*> GetNodesByHandle(); // null where a handle has no name

    // Calls fnVisit( szName, iHandle ), which must leave the tree alone, for every name. The order is not the alphabet's.
    template <class Visit> void ForEach( Visit&& fnVisit )
    {
        for ( const Mireo_NameTreeNode* pxNode : ListNodes() )
            fnVisit( pxNode->m_xName.GetString(), pxNode->m_iHandle );
    }

private:
    class Key;

    Extension m_eExtension = Extension::Ignore;
};
