#pragma once

// Objects found by their GUID; the list doesn't own them. A T has GetGuid(), which must not change while it is in the list, and
// may have IsMarkedForDeletion(). Main thread only.
//
// A walk goes bucket by bucket, newest first, and meets marked objects too. During a walk anything may be added or removed: what
// was removed is not visited any more, and what was added only if its bucket is still to come.
//
//     for ( List::Iterator xAt( xList ); !xAt.IsDone(); xAt.Next() )
//         xAt.GetCurrent()->Update();

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Types.h"

#include <algorithm>
#include <bit>
#include <vector>

template <class T, unsigned int uBUCKETS = 32> class Mireo_HashedList
{
    static_assert( std::has_single_bit( uBUCKETS ) );

    // Counts the nodes of its bucket that are not passed yet; the last of them is the current one.
    struct Place
    {
        unsigned int m_uBucket;
        size_t m_uNodesLeft;
    };

public:
    class Iterator
    {
    public:
        explicit Iterator( Mireo_HashedList& xList ) : m_xList( xList )
        {
            ++m_xList.m_iWalks;
            Begin();
        }
        ~Iterator() { m_xList.EndWalk(); }
        Iterator( const Iterator& ) = delete;
        Iterator& operator=( const Iterator& ) = delete;

        void Begin() { m_xPlace = m_xList.FirstObjectFrom( { 0, m_xList.m_axBuckets[0].size() } ); }
        bool IsDone() const { return m_xList.FirstObjectFrom( m_xPlace ).m_uNodesLeft == 0; }

        T* GetCurrent()
        {
            m_xPlace = m_xList.FirstObjectFrom( m_xPlace ); // it may have been removed since Next
            if ( !MIREO_VERIFY( m_xPlace.m_uNodesLeft > 0, "The walk has no current object" ) )
                return nullptr;
            return m_xList.m_axBuckets[m_xPlace.m_uBucket][m_xPlace.m_uNodesLeft - 1].m_pxObject;
        }

        void Next()
        {
            if ( m_xPlace.m_uNodesLeft > 0 )
                m_xPlace = m_xList.FirstObjectFrom( { m_xPlace.m_uBucket, m_xPlace.m_uNodesLeft - 1 } );
        }

    private:
        Mireo_HashedList& m_xList;
        Place m_xPlace = {};
    };

    // A GUID that is there already is reported, and added all the same.
    void Add( T* pxObject )
    {
        MIREO_ASSERT( !FindObject( pxObject->GetGuid() ), "object already exists in list" );
        AddUnchecked( pxObject );
    }

    void AddUnchecked( T* pxObject )
    {
        m_axBuckets[pxObject->GetGuid() % uBUCKETS].push_back( { pxObject->GetGuid(), pxObject } );
        ++m_iCount;
    }

    void Remove( T* pxObject )
    {
        std::vector<Node>& axBucket = m_axBuckets[pxObject->GetGuid() % uBUCKETS];
        const auto xNode = std::ranges::find( axBucket, pxObject, &Node::m_pxObject );
        if ( xNode == axBucket.end() )
        {
            MIREO_FAIL( "Node not found" );
            return;
        }

        --m_iCount;
        if ( m_iWalks == 0 )
        {
            axBucket.erase( xNode );
        }
        else
        {
            *xNode = {};
            m_bHasHoles = true;
        }
    }

    // The newest with that GUID, or null.
    T* FindObject( uint32_t uGuid, bool bSkipMarked = true ) const
    {
        if ( uGuid == MIREO_GUID_UNREGISTERED )
            return nullptr;

        const std::vector<Node>& axBucket = m_axBuckets[uGuid % uBUCKETS];
        for ( auto xNode = axBucket.rbegin(); xNode != axBucket.rend(); ++xNode )
        {
            if ( xNode->m_uGuid == uGuid && !( bSkipMarked && IsMarked( *xNode->m_pxObject ) ) )
                return xNode->m_pxObject;
        }
        return nullptr;
    }

    int GetCount() const { return m_iCount; }

    // A whole walk, with fnVisit( T& ).
    template <class Visit> void ForEach( Visit&& fnVisit )
    {
        for ( Iterator xAt( *this ); !xAt.IsDone(); xAt.Next() )
            fnVisit( *xAt.GetCurrent() );
    }

    // The first of a walk that is not marked and for which fnTest( T& ) holds, or null.
    template <class Test> T* FindIf( Test&& fnTest )
    {
        for ( Iterator xAt( *this ); !xAt.IsDone(); xAt.Next() )
        {
            if ( T* const pxObject = xAt.GetCurrent(); !IsMarked( *pxObject ) && fnTest( *pxObject ) )
                return pxObject;
        }
        return nullptr;
    }

private:
    // The GUID lies beside the pointer, so that a search touches no other object. As it is made, it is a hole.
    struct Node
    {
        uint32_t m_uGuid = MIREO_GUID_UNREGISTERED;
        T* m_pxObject = nullptr;
    };

    static bool IsMarked( const T& xObject )
    {
        if constexpr ( requires { xObject.IsMarkedForDeletion(); } )
            return xObject.IsMarkedForDeletion();
        else
            return false;
    }

    // No nodes left: the end.
    Place FirstObjectFrom( Place xPlace ) const
    {
        for ( ;; )
        {
            while ( xPlace.m_uNodesLeft > 0 && !m_axBuckets[xPlace.m_uBucket][xPlace.m_uNodesLeft - 1].m_pxObject )
                --xPlace.m_uNodesLeft;
            if ( xPlace.m_uNodesLeft > 0 || xPlace.m_uBucket + 1 >= uBUCKETS )
                return xPlace;
            xPlace.m_uNodesLeft = m_axBuckets[++xPlace.m_uBucket].size();
        }
    }

    void EndWalk()
    {
        if ( --m_iWalks > 0 || !m_bHasHoles )
            return;
        for ( std::vector<Node>& axBucket : m_axBuckets )
            std::erase_if( axBucket, []( const Node& xNode ) { return !xNode.m_pxObject; } );
        m_bHasHoles = false;
    }

    std::vector<Node> m_axBuckets[uBUCKETS]; // newest last
    int m_iCount = 0;
    int m_iWalks = 0; // while there are any, Remove leaves a hole, which the last to end closes
    bool m_bHasHoles = false;
};
