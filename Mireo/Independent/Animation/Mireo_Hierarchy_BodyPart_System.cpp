/*
 * Looks up what belongs to a section of a skin, going from the skin's hash to its set, from the
 * section's hash to a body part, and from a key to a list of values. Each step accepts null from
 * the one before, so a miss anywhere falls through to the default at the end. The sets are
 * replaced as a whole, and the pointers handed out reach into them. Beside them a tree of file
 * names is kept between Initialise and Shutdown, and LoadAnimationFiles loads each file named in
 * it.
 */
#include "Animation/Mireo_Hierarchy_BodyPart_System.h"

#include "Animation/Mireo_Hierarchy.h"
#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_NameTree.h"
#include "Core/Mireo_Random.h"
#include "Core/Mireo_RecordCursor.h"

#include <algorithm>

namespace
{
std::vector<Mireo_BodyPartSet> s_axBodyPartSets;
// Null before Initialise and after Shutdown.
std::unique_ptr<Mireo_NameTree> s_pxAnimationTree;

template <class T> bool Holds( const std::vector<T>& axValues, T xValue )
{
    return std::ranges::find( axValues, xValue ) != axValues.end();
}

// The result points into the vector itself, so it is valid just as long as the vector isn't
// changed.
template <class T, class Test> const T* FindFirst( const std::vector<T>& axValues, Test fnTest )
{
    const auto xFound = std::ranges::find_if( axValues, fnTest );
    return xFound != axValues.end() ? &*xFound : nullptr;
}

// Both counts stand before both arrays.
template <class Child>
void HashesAndChildren( Mireo_RecordCursor& xRecord, std::vector<uint32_t>& auHashes, std::vector<Child>& axChildren )
{
    const uint32_t uHashes = xRecord.Count( auHashes.size(), sizeof( uint32_t ) );
    const uint32_t uChildren = xRecord.Count( axChildren.size(), sizeof( uint32_t ) );
    xRecord.Array( auHashes, uHashes );
    // A set's children are body parts, which come through here again for their lists, and those
    // end in plain numbers.
    xRecord.Array( axChildren, uChildren );
}

const Mireo_BodyPart* FindBodyPartOfSection( uint32_t uSkinHash, const char* pszSectionName )
{
    // A missing name is reported here and then treated like an unknown section.
    if ( !MIREO_VERIFY( pszSectionName, "" ) )
        return nullptr;
    return Mireo_Hierarchy_BodyPart_System::FindBodyPart( Mireo_Hierarchy_BodyPart_System::FindSetForSkin( uSkinHash ),
                                                          Mireo_CalculateHashID( pszSectionName ) );
}
}

bool Mireo_BodyPartList::Contains( int iValue ) const
{
    return Holds( m_aiValues, iValue );
}

int Mireo_BodyPartList::GetRandomValue() const
{
    // The empty list is caught first, as the remainder by 0 is undefined. Values may be repeated
    // to make them likelier: of 1, 1, 2 the 1 comes about two times in three.
    return m_aiValues.empty() ? 0 : m_aiValues[Mireo_Random::GetValue() / 2 % m_aiValues.size()];
}

void Mireo_BodyPartList::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_iKey );
    xRecord.CountedArray( m_aiValues );
}

void Mireo_BodyPart::Fields( Mireo_RecordCursor& xRecord )
{
    // The id stands ahead of the two counts, so it must be carried first.
    xRecord.Field( m_iId );
    HashesAndChildren( xRecord, m_auSectionHashes, m_axLists );
}

bool Mireo_BodyPartSet::ContainsSkin( uint32_t uSkinHash ) const
{
    return Holds( m_auSkinHashes, uSkinHash );
}

void Mireo_BodyPartSet::Fields( Mireo_RecordCursor& xRecord )
{
    HashesAndChildren( xRecord, m_auSkinHashes, m_axBodyParts );
}

// Calling this again starts afresh, with no sets and a new, empty tree.
void Mireo_Hierarchy_BodyPart_System::Initialise()
{
    SetBodyPartSets( {} );
    s_pxAnimationTree = std::make_unique<Mireo_NameTree>();
}

void Mireo_Hierarchy_BodyPart_System::Shutdown()
{
    SetBodyPartSets( {} );
    s_pxAnimationTree.reset();
}

// The tree is emptied but stays in place, so pointers from GetAnimationTree remain good, unlike
// after Shutdown. The check lets this be called while there is no tree.
void Mireo_Hierarchy_BodyPart_System::Reset()
{
    SetBodyPartSets( {} );
    if ( s_pxAnimationTree )
        s_pxAnimationTree->RemoveAll();
}

// The old sets are destroyed, and with them whatever the Find methods and GetBodyPartSets have
// handed out. Ask again after each call.
void Mireo_Hierarchy_BodyPart_System::SetBodyPartSets( std::vector<Mireo_BodyPartSet> axSets )
{
    s_axBodyPartSets = std::move( axSets );
}

std::span<const Mireo_BodyPartSet> Mireo_Hierarchy_BodyPart_System::GetBodyPartSets()
{
    return s_axBodyPartSets;
}

Mireo_NameTree* Mireo_Hierarchy_BodyPart_System::GetAnimationTree()
{
    return s_pxAnimationTree.get();
}

// Names that a file adds while it is being loaded are not loaded by this call, since the list is
// complete before the first file is opened.
void Mireo_Hierarchy_BodyPart_System::LoadAnimationFiles()
{
    if ( !MIREO_VERIFY( s_pxAnimationTree, "" ) )
        return;

    // Copies: any of the files may add names, or empty the tree.
    std::vector<Mireo_CharString> axNames;
    s_pxAnimationTree->ForEach( [&]( const char* szName, int ) { axNames.push_back( szName ); } );
    for ( const Mireo_CharString& xName : axNames )
        Mireo_Chunk_Loaders::LoadFile( xName.GetString() );
}

// If several sets name the skin, the first one wins and the others are never reached.
const Mireo_BodyPartSet* Mireo_Hierarchy_BodyPart_System::FindSetForSkin( uint32_t uSkinHash )
{
    return FindFirst( s_axBodyPartSets, [&]( const Mireo_BodyPartSet& xSet ) { return xSet.ContainsSkin( uSkinHash ); } );
}

// Null for no set, so that the result of FindSetForSkin can be passed in unchecked. The first part
// that lists the section is taken.
const Mireo_BodyPart* Mireo_Hierarchy_BodyPart_System::FindBodyPart( const Mireo_BodyPartSet* pxSet, uint32_t uSectionHash )
{
    if ( !pxSet )
        return nullptr;
    return FindFirst( pxSet->m_axBodyParts,
                      [&]( const Mireo_BodyPart& xPart ) { return Holds( xPart.m_auSectionHashes, uSectionHash ); } );
}

// Null for no body part, for the same chaining. Of two lists with one key the first is used.
const Mireo_BodyPartList* Mireo_Hierarchy_BodyPart_System::FindList( const Mireo_BodyPart* pxBodyPart, int iKey )
{
    if ( !pxBodyPart )
        return nullptr;
    return FindFirst( pxBodyPart->m_axLists, [&]( const Mireo_BodyPartList& xList ) { return xList.m_iKey == iKey; } );
}

// The result is -1 if the name is null, the skin is in no set or no part of its set lists the
// section.
int Mireo_Hierarchy_BodyPart_System::GetBodyPartId( uint32_t uSkinHash, const char* pszSectionName )
{
    const Mireo_BodyPart* pxBodyPart = FindBodyPartOfSection( uSkinHash, pszSectionName );
    return pxBodyPart ? pxBodyPart->m_iId : -1;
}

int Mireo_Hierarchy_BodyPart_System::GetBodyPartIdForSkin( const Mireo_Hierarchy* pxSkin, const char* pszSectionName )
{
    // A missing skin is reported and gives the same -1 as an unknown section.
    return MIREO_VERIFY( pxSkin, "" ) ? GetBodyPartId( pxSkin->m_uNameHash, pszSectionName ) : -1;
}

// A miss at any step gives 0, and so does an empty list. A caller can't tell these from a 0 that
// stands in the list.
int Mireo_Hierarchy_BodyPart_System::GetRandomValue( uint32_t uSkinHash, const char* pszSectionName, int iKey )
{
    const Mireo_BodyPartList* pxList = FindList( FindBodyPartOfSection( uSkinHash, pszSectionName ), iKey );
    return pxList ? pxList->GetRandomValue() : 0;
}

int Mireo_Hierarchy_BodyPart_System::GetRandomValueForSkin( const Mireo_Hierarchy* pxSkin, const char* pszSectionName, int iKey )
{
    // Null is caught before the hash is read, and gives 0 like the other misses.
    return MIREO_VERIFY( pxSkin, "" ) ? GetRandomValue( pxSkin->m_uNameHash, pszSectionName, iKey ) : 0;
}
