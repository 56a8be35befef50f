#include "Core/Mireo_NameTree.h"

#include "Core/Mireo_String.h"

#include <cstring>

// A name as the tree sees it, and the tie between nodes of its order.
class Mireo_NameTree::Key
{
public:
    Key( const char* szName, Extension eExtension ) : m_eExtension( eExtension ), m_xCompared( Cut( szName ? szName : "" ) ) {}

    // Eight characters a step, with the bit set that tells the letter cases apart.
    uint32_t GetOrder() const
    {
        constexpr uint64_t CASE_BITS = 0x2020202020202020, MIXER = 0x9E3779B97F4A7C15;
        uint64_t uHash = 0;
        const auto Mix = [&]( uint64_t uCharacters ) {
            uHash = ( ( uHash >> 32 ) ^ uHash ^ ( uCharacters | CASE_BITS ) ) * MIXER;
        };

        std::string_view xRest = m_xCompared;
        for ( uint64_t uEight; xRest.size() >= sizeof( uEight ); xRest.remove_prefix( sizeof( uEight ) ) )
        {
            std::memcpy( &uEight, xRest.data(), sizeof( uEight ) );
            Mix( uEight );
        }
        uint64_t uLast = 0;
        for ( const uint8_t ucCharacter : xRest )
            uLast = ( uLast << 8 ) | ucCharacter;
        Mix( uLast );
        return static_cast<uint32_t>( uHash >> 32 );
    }

    int operator()( const Mireo_NameTreeNode& xNode ) const
    {
        const std::string_view xStored = Cut( xNode.m_xName );
        return m_xCompared == xStored ? 0 : Mireo_String::CompareIgnoreCase( m_xCompared, xStored );
    }

private:
    std::string_view Cut( std::string_view xName ) const
    {
        const size_t uDot = m_eExtension == Extension::Ignore ? xName.rfind( '.' ) : std::string_view::npos;
        return uDot == std::string_view::npos ? xName : xName.substr( 0, uDot + 1 );
    }

    Extension m_eExtension;
    std::string_view m_xCompared;
};

bool Mireo_NameTree::Find( const char* szName, bool bAdd, int& iHandle )
{
    const Key xKey( szName, m_eExtension );
    const uint32_t uOrder = xKey.GetOrder();
    if ( const Mireo_NameTreeNode* pxNode = FindNode( uOrder, xKey ) )
    {
        iHandle = pxNode->m_iHandle;
        return true;
    }
    if ( bAdd )
    {
        iHandle = AllocateHandle();
        AddNode( { uOrder, iHandle, szName }, xKey );
    }
    return false;
}

int Mireo_NameTree::Find( const char* szName ) const
{
    const Key xKey( szName, m_eExtension );
    const Mireo_NameTreeNode* pxNode = FindNode( xKey.GetOrder(), xKey );
    return pxNode ? pxNode->m_iHandle : MIREO_INVALID_HANDLE;
}

bool Mireo_NameTree::Remove( const char* szName, int& iHandle )
{
    const Key xKey( szName, m_eExtension );
    return RemoveNode( xKey.GetOrder(), xKey, iHandle );
}

bool Mireo_NameTree::RemoveAndFreeHandle( const char* szName )
{
    int iHandle = MIREO_INVALID_HANDLE;
    if ( !MIREO_VERIFY( m_xHandles, "This NameTree was not constructed with a Handle List" ) || !Remove( szName, iHandle ) )
        return false;
    m_xHandles->ReleaseHandle( iHandle );
    return true;
}

bool Mireo_NameTree::Rename( const char* szOldName, const char* szNewName )
{
    const Key xNewKey( szNewName, m_eExtension );
    int iHandle = MIREO_INVALID_HANDLE;
    if ( FindNode( xNewKey.GetOrder(), xNewKey ) || !Remove( szOldName, iHandle ) )
        return false;
    AddNode( { xNewKey.GetOrder(), iHandle, szNewName }, xNewKey );
    return true;
}

Mireo_NameTreeNode* Mireo_NameTree::FindNodeByHandle( int iHandle )
{
    for ( Mireo_NameTreeNode* pxNode : ListNodes() )
    {
        if ( pxNode->m_iHandle == iHandle )
            return pxNode;
    }
    return nullptr;
}

std::vector<Mireo_NameTreeNode*> Mireo_NameTree::GetNodesByHandle()
{
    std::vector<Mireo_NameTreeNode*> apxByHandle;
    for ( Mireo_NameTreeNode* pxNode : ListNodes() )
    {
        if ( pxNode->m_iHandle < 0 )
            continue;
        apxByHandle.resize( std::max<size_t>( apxByHandle.size(), pxNode->m_iHandle + 1 ) );
        apxByHandle[pxNode->m_iHandle] = pxNode;
    }
    return apxByHandle;
}
