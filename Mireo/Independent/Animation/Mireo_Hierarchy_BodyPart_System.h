#pragma once

// Groups the named sections of skins into numbered body parts, each with lists of values to choose from by key; and keeps the
// names of the files of death animations that go with them. The chunk loaders fill both, Reset empties them. In every search the
// first match wins.

#include <cstdint>
#include <span>
#include <vector>

class Mireo_Hierarchy;
class Mireo_NameTree;
class Mireo_RecordCursor;

struct Mireo_BodyPartList
{
    int m_iKey = 0;
    std::vector<int> m_aiValues;

    bool Contains( int iValue ) const;
    int GetRandomValue() const; // 0 from an empty list
    void Fields( Mireo_RecordCursor& xRecord );
};

struct Mireo_BodyPart
{
    int m_iId = 0;
    std::vector<uint32_t> m_auSectionHashes;
    std::vector<Mireo_BodyPartList> m_axLists;

    void Fields( Mireo_RecordCursor& xRecord );
};

struct Mireo_BodyPartSet
{
    std::vector<uint32_t> m_auSkinHashes;
    std::vector<Mireo_BodyPart> m_axBodyParts;

    bool ContainsSkin( uint32_t uSkinHash ) const;
    void Fields( Mireo_RecordCursor& xRecord );
};

class Mireo_Hierarchy_BodyPart_System
{
public:
    static void Initialise();
    static void Shutdown();
    static void Reset();

    // For the loaders. The tree is null outside Initialise and Shutdown.
    static void SetBodyPartSets( std::vector<Mireo_BodyPartSet> axSets );
    static std::span<const Mireo_BodyPartSet> GetBodyPartSets();
    static Mireo_NameTree* GetAnimationTree();

    static void LoadAnimationFiles();

    // Null when there is none, and for null.
    static const Mireo_BodyPartSet* FindSetForSkin( uint32_t uSkinHash );
    static const Mireo_BodyPart* FindBodyPart( const Mireo_BodyPartSet* pxSet, uint32_t uSectionHash );
    static const Mireo_BodyPartList* FindList( const Mireo_BodyPart* pxBodyPart, int iKey );

    // -1 when there is none.
    static int GetBodyPartId( uint32_t uSkinHash, const char* pszSectionName );
    static int GetBodyPartIdForSkin( const Mireo_Hierarchy* pxSkin, const char* pszSectionName );

    // 0 when there is none.
    static int GetRandomValue( uint32_t uSkinHash, const char* pszSectionName, int iKey );
    static int GetRandomValueForSkin( const Mireo_Hierarchy* pxSkin, const char* pszSectionName, int iKey );
};
