#pragma once

// Names over heads. In a network game those of the other players, as far as the mode's rules allow; else, as a help in aiming,
// that of whoever the player is looking at.

#include "Core/Mireo_Maths.h"
#include "Hud/Tovak_HUD_TextItem.h"

class Tovak_ClientEntity_Human;
class Tovak_ClientEntity_Player;

class Tovak_HUD_NameTag final : public Tovak_HUD_TextItem
{
public:
    Tovak_HUD_NameTag();

    void Track( uint32_t uGuid ); // starts unseen; MIREO_GUID_UNREGISTERED frees it
    void Show( float fOpacity );  // once a frame; from 0 on it fades out

    bool IsVisible() const override { return m_uGuid != MIREO_GUID_UNREGISTERED && GetAlpha() != 0; }
    uint32_t GetTrackedGuid() const { return m_uGuid; }

protected:
    bool Draw() override;

private:
    void SetName( const Tovak_ClientEntity_Human& xHuman );

    uint32_t m_uGuid = MIREO_GUID_UNREGISTERED;
    float m_fOpacity = 0.0f;
};

class Tovak_HUD_NameTagGroup final : public Tovak_HUD_Item
{
public:
    void AddTags( int iNumber ); // a player who finds none free has none

    void Update() override;

private:
    void ShowLookTarget( const Tovak_ClientEntity_Player& xBody );
    void AssignTags();
    void Pick( const Tovak_ClientEntity_Player& xBody );
    void ShowPlayer( Tovak_HUD_NameTag& xTag, const Tovak_ClientEntity_Player& xBody ) const;
    float GetOpacity( const Tovak_ClientEntity_Player& xOther, const Tovak_ClientEntity_Player& xBody, bool bOpponent ) const;

    std::vector<Tovak_HUD_NameTag*> m_apxTags;    // its children
    uint32_t m_uPicked = MIREO_GUID_UNREGISTERED; // under the crosshair
    float m_fSecondsToPick = 0.0f;
};
