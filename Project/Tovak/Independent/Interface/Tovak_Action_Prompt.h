#pragma once

// The player's side of the context actions: it keeps the server's newest offer, shows it and a few hints about what he holds as
// lines with the names of their keys, and answers the server when he taps or holds one of those.

#include "Interface/Tovak_Action.h"

class Mireo_Message;
class Tovak_PlayerEntity;
enum Tovak_Action : int;

class Tovak_Action_Prompt
{
public:
    // In fractions of the screen.
    Tovak_Action_Prompt( Tovak_PlayerEntity& xOwner, float fLeft, float fTop, float fRight )
        : m_xOwner( xOwner ), m_fLeft( fLeft ), m_fTop( fTop ), m_fRight( fRight ), m_fNextLine( fTop )
    {
    }

    void Reset();

    bool HandleOffer( const Mireo_Message* pxMessage ); // false unless it is TOVAK_MSG_ACTION_OFFER
    void HudPass();                                     // draws, then reads the keys

    const Tovak_Action_Offer& GetOffer() const { return m_xOffer; }
    bool HasRequested() const { return m_bRequested; } // in the last pass, something for which he needs his hands
    float GetNextLine() const { return m_fNextLine; }  // the screen's y below its last line

private:
    static constexpr size_t MAX_TEXT_LENGTH = 100;
    using Text = std::array<Mireo_UnicodeChar, MAX_TEXT_LENGTH>;

    void Draw();
    void DrawObjective();
    void DrawPlacing();
    void DrawFuseKeys();
    void DrawPlantKey();
    void DrawUseKey();
    void DrawThrowKeys( Tovak_Item_Type eType );
    void DrawOffer( Tovak_Action_Class eClass );
    void BuildText( Tovak_Action_Class eClass );
    template <class... Args> void DrawText( int iTextID, Args&&... axArguments );
    void DrawLine( const Mireo_UnicodeChar* wszText );

    void HandleKeys();
    void RequestItemAction( bool bHeld );
    void SendRequest( Tovak_Action_Class eClass, bool bHeld );

    bool IsAllowed( bool bHeldItemOnly ) const;
    bool IsLayingWire() const;
    bool IsItemActionPossible() const;
    bool IsOffered( Tovak_Action_Class eClass ) const { return m_xOffer.m_aeTypes[eClass] != TovakAction_None; }
    int GetHintLevel() const;
    Text GetKeyPhrase( Tovak_Action eAction, bool bHold ) const;

    Tovak_PlayerEntity& m_xOwner;
    const float m_fLeft, m_fTop, m_fRight;
    float m_fNextLine;

    Tovak_Action_Offer m_xOffer;
    std::array<Text, TovakActionClass_Count> m_axTexts = {}; // empty until it is built
    std::array<int, TovakActionClass_Count> m_aiKeysInTexts = {};
    Tovak_Item_Type m_eWishedItem = TOVAK_ITEM_NULL; // of the offer that he has answered with busy hands
    float m_fActionKeyTimer = 0.0f;
    float m_fItemKeyTimer = 0.0f;
    bool m_bRequested = false;
};
