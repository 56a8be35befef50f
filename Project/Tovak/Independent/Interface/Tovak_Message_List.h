#pragma once

// A small console on the screen: a ring of lines that fade when their time is over, in one font within a rectangle. A text is
// broken into lines as it is added; when the ring is full the oldest line goes. The game makes one list, and as yet shows nothing
// in it.

#include "Core/Mireo_String.h"
#include "Rendering/Mireo_ScreenQuad.h"

class Tovak_Message_List
{
public:
    struct Settings
    {
        Mireo_ScreenRectangle m_xPlace; // fractions of the screen
        const char* m_szFont;
        uint32_t m_uBackgroundColour;
        uint32_t m_uTextColour; // of lines that are added from now on
        int m_iFormat;
        int m_iVisibleLines;
        int m_iRingSize;
        float m_fLifetime; // seconds; none: for ever
        uint32_t m_uChannels;
        bool m_bEnabled = true;
    };

    explicit Tovak_Message_List( const Settings& xSettings ) : m_xSettings( xSettings ), m_axLines( xSettings.m_iRingSize ) {}
    virtual ~Tovak_Message_List() = default;

    // The game's list, for a request on one of its channels; else null.
    static Tovak_Message_List* Get( uint32_t uChannels = ~0u );

    template <class Char, class... Args> void AddText( const Char* szFormat, Args&&... axArguments )
    {
        Char acText[MAX_TEXT_SIZE];
        Mireo_String::Format( acText, szFormat, axArguments... );
        std::u16string xText;
        for ( const Char c : std::basic_string_view<Char>( acText ) )
            xText += static_cast<std::make_unsigned_t<Char>>( c );
        AddLines( xText );
    }
    void ClearAll();

    virtual void UpdateTimers( float fSeconds );
    virtual void Render();

    struct Line
    {
        uint32_t GetFadedColour() const;

        std::u16string m_xText = {};
        uint32_t m_uColour = 0xFFFFFFFF;
        float m_fTimeLeft = 0.0f; // seconds; negative: for ever
        float m_fLifetime = 0.0f;
    };
    int GetNumberOfShownLines() const;
    const Line& GetLine( int iAge ) const; // 0 is the newest

    Settings m_xSettings;

private:
    static constexpr size_t MAX_TEXT_SIZE = 512;

    void AddLines( std::u16string_view xText );
    void WithFont( const std::function<void( const Mireo_ScreenRectangle& xPixels )>& fnWork ) const; // not without the font

    std::vector<Line> m_axLines;
    int m_iNextLine = 0;
};
