#include "Animation/Mireo_Animation_System.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Mireo_HierarchyAnim.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashTree.h"

#include <optional>
#include <set>
#include <vector>

namespace
{
// Records in the order in which they came, and their indices by name hash.
template <class Record, int iCAPACITY> class RecordTable
{
public:
    int GetCount() const { return static_cast<int>( m_apxRecords.size() ); }
    bool IsFull() const { return GetCount() == iCAPACITY; }
    Record* Get( int iIndex ) const { return iIndex >= 0 && iIndex < GetCount() ? m_apxRecords[iIndex].get() : nullptr; }
    Record* Find( uint32_t uNameHash ) const { return Get( m_xTree.Find( uNameHash ) ); }

    // Null when the name is taken.
    Record* Add( std::unique_ptr<Record> pxRecord )
    {
        int iIndex;
        if ( m_xTree.Find( pxRecord->m_uNameHash, true, iIndex ) )
            return nullptr;
        return m_apxRecords.emplace_back( std::move( pxRecord ) ).get();
    }

private:
    Mireo_HashTree m_xTree;
    std::vector<std::unique_ptr<Record>> m_apxRecords;
};

struct AnimationRegistry
{
    RecordTable<Mireo_HierarchyAnim, MIREO_MAX_NO_OF_HIERARCHY_ANIMS> m_xAnims;
    RecordTable<Mireo_Hierarchy, MIREO_MAX_NO_OF_HIERARCHY_SKINS> m_xSkins;
    std::set<uint32_t> m_auRefusedSkins;
};
std::optional<AnimationRegistry> s_xRegistry; // from Initialise to Shutdown

bool CheckRegistry()
{
    return MIREO_VERIFY( s_xRegistry, "The animation system is not initialised." );
}

void ClearLivingAnimations()
{
    const int iWithSkin = Mireo_Animation::ClearAll();
    MIREO_ASSERT( iWithSkin == 0, "%d animated objects outlive their skins.", iWithSkin );
}
}

void Mireo_Animation_System::Initialise()
{
    s_xRegistry.emplace();
    Mireo_Hierarchy_System::Initialise();
}

void Mireo_Animation_System::Shutdown()
{
    ClearLivingAnimations();
    s_xRegistry.reset();
    Mireo_Hierarchy_System::Shutdown();
}

void Mireo_Animation_System::Reset( bool bFreeTweenStorage )
{
    if ( !MIREO_VERIFY( s_xRegistry, "Mireo_Animation_System::Reset called from wrong place?" ) )
        return;

    ClearLivingAnimations();
    s_xRegistry.emplace();
    Mireo_Hierarchy_System::Reset( bFreeTweenStorage );
}

bool Mireo_Animation_System::CreateAnimation( const char* szSearchName, Mireo_HierarchyAnim** ppxAnimation )
{
    *ppxAnimation = FindAnimation( Mireo_CalculateHashID( szSearchName ) );
    if ( !MIREO_VERIFY( szSearchName, "" ) || *ppxAnimation )
        return false;

    *ppxAnimation = AddAnimation( std::make_unique<Mireo_HierarchyAnim>( szSearchName ) );
    return *ppxAnimation != nullptr;
}

bool Mireo_Animation_System::CreateSkin( const char* szSearchName, Mireo_Hierarchy** ppxSkin )
{
    *ppxSkin = FindSkinByHash( Mireo_CalculateHashID( szSearchName ) );
    if ( !MIREO_VERIFY( szSearchName, "" ) || *ppxSkin )
        return false;

    *ppxSkin = AddSkin( std::make_unique<Mireo_Hierarchy>( szSearchName ) );
    return *ppxSkin != nullptr;
}

Mireo_HierarchyAnim* Mireo_Animation_System::AddAnimation( std::unique_ptr<Mireo_HierarchyAnim> pxAnimation )
{
    if ( !CheckRegistry() ||
         !MIREO_VERIFY( !s_xRegistry->m_xAnims.IsFull(), "max number of anims reached: please report to programmer" ) )
        return nullptr;
    return s_xRegistry->m_xAnims.Add( std::move( pxAnimation ) );
}

Mireo_Hierarchy* Mireo_Animation_System::AddSkin( std::unique_ptr<Mireo_Hierarchy> pxSkin )
{
    if ( !CheckRegistry() ||
         !MIREO_VERIFY( !s_xRegistry->m_xSkins.IsFull(), "max number of skins reached: please report to programmer" ) )
        return nullptr;
    return s_xRegistry->m_xSkins.Add( std::move( pxSkin ) );
}

void Mireo_Animation_System::NoteRefusedSkin( uint32_t uNameHash )
{
    if ( s_xRegistry )
        s_xRegistry->m_auRefusedSkins.insert( uNameHash );
}

bool Mireo_Animation_System::IsSkinRefused( uint32_t uNameHash )
{
    return s_xRegistry && s_xRegistry->m_auRefusedSkins.contains( uNameHash ) && !FindSkinByHash( uNameHash );
}

Mireo_HierarchyAnim* Mireo_Animation_System::FindAnimation( uint32_t uNameHash )
{
    return s_xRegistry ? s_xRegistry->m_xAnims.Find( uNameHash ) : nullptr;
}

Mireo_HierarchyAnim* Mireo_Animation_System::FindAnimationByName( const char* pszAnimName )
{
    return MIREO_VERIFY( pszAnimName, "" ) ? FindAnimation( Mireo_CalculateHashID( pszAnimName ) ) : nullptr;
}

Mireo_Hierarchy* Mireo_Animation_System::FindSkin( const char* szSkinName )
{
    return MIREO_VERIFY( szSkinName && *szSkinName, "" ) ? FindSkinByHash( Mireo_CalculateHashID( szSkinName ) ) : nullptr;
}

Mireo_Hierarchy* Mireo_Animation_System::FindSkinByHash( uint32_t uNameHash )
{
    return s_xRegistry ? s_xRegistry->m_xSkins.Find( uNameHash ) : nullptr;
}

int Mireo_Animation_System::GetNumberOfAnimations()
{
    return s_xRegistry ? s_xRegistry->m_xAnims.GetCount() : 0;
}

int Mireo_Animation_System::GetNumberOfSkins()
{
    return s_xRegistry ? s_xRegistry->m_xSkins.GetCount() : 0;
}

Mireo_HierarchyAnim* Mireo_Animation_System::GetAnimation( int iIndex )
{
    if ( !MIREO_VERIFY( iIndex >= 0 && iIndex < GetNumberOfAnimations(), "index>=0 && index<NumberOfAnims" ) )
        return nullptr;
    return s_xRegistry->m_xAnims.Get( iIndex );
}

Mireo_Hierarchy* Mireo_Animation_System::GetSkin( int iIndex )
{
    if ( !MIREO_VERIFY( iIndex >= 0 && iIndex < GetNumberOfSkins(), "index>=0 && index<NumberOfSkins" ) )
        return nullptr;
    return s_xRegistry->m_xSkins.Get( iIndex );
}
