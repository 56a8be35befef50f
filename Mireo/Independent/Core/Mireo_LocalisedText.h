#pragma once

// The texts of the current language: one table by text id, and pages, which are tables of their own found by the hash id of
// their name. The text chunks fill both. A text that is missing is reported and given as null.

#include "Core/Mireo_Types.h"

#include <span>
#include <vector>

inline constexpr unsigned int MIREO_LT_L_NUM_LANGUAGES = 9;
inline constexpr int MIREO_LOCALISEDTEXT_PAGE_STORAGE_SIZE = 61;

enum Mireo_PageResetGroup
{
    PAGERESETGROUP_LEVEL,    // freed by every reset of the engine
    PAGERESETGROUP_PERMANENT // stays until shutdown
};

struct Mireo_LocalisedTextPage
{
    uint32_t m_uKey = 0;
    Mireo_PageResetGroup m_eResetGroup = PAGERESETGROUP_LEVEL;
    std::vector<const Mireo_UnicodeChar*> m_apwszTexts; // into the buffer
    std::vector<Mireo_UnicodeChar> m_awcBuffer;
};

class Mireo_LocalisedText
{
public:
    static bool Initialise( const char* szFileName, unsigned int uLanguage ); // false: the file is missing or damaged
    static void Shutdown();
    static bool IsOperational();
    static unsigned int GetLanguage();

    static const Mireo_UnicodeChar* GetText( int iTextID );

    static Mireo_LocalisedTextPage* FindPage( uint32_t uKey );
    static const Mireo_UnicodeChar* GetPageText( const Mireo_LocalisedTextPage* pxPage, int iTextID ); // no page: null
    static void SetPageResetGroup( Mireo_PageResetGroup eGroup ); // of the pages that are created from now on
    static void ResetPages( Mireo_PageResetGroup eGroup );

    // For the loaders. Texts are not copied: they lie in the buffer of the table or page.
    static bool AllocateTable( unsigned int uNumStrings );
    static std::span<Mireo_UnicodeChar> AllocateStringBuffer( size_t uBytes );
    static bool AddText( int iTextID, const Mireo_UnicodeChar* wszText );
    static Mireo_LocalisedTextPage* CreatePage( uint32_t uKey, unsigned int uNumStrings, size_t uBufferBytes ); // or finds it
    static bool AddPageText( Mireo_LocalisedTextPage* pxPage, int iTextID, const Mireo_UnicodeChar* wszText );
};
