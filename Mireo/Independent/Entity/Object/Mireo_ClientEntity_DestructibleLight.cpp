/*
 * Gives a breakable lamp its light: a photon, and a glow sprite if its settings ask for one. An
 * update is read, checked by IsSoundLight, applied to the object and then shown by Shine, which
 * creates what is lacking and refreshes the rest. Process puts the lamp out once its health is
 * gone. A null m_pxPhoton means that there is no light now, and a later Shine with health above 0
 * builds a new one.
 */
#include "Entity/Object/Mireo_ClientEntity_DestructibleLight.h"

#include "Entity/Object/Mireo_LightRecords.h"
#include "Light/Mireo_Photon.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "SpecialFX/Mireo_GlowSprite_System.h"

#include <utility>

namespace
{
constexpr float LIGHT_FULL_COLOUR = 255.0f;
constexpr float LIGHT_PHOTON_SCALE = 0.5f; // that shows a texture at its own brightness
}

Mireo_ClientEntity_DestructibleLight::Mireo_ClientEntity_DestructibleLight()
{
    m_usClassification = MireoEntityClass_DestructibleLight;
    s_xLightList.Add( this );
}

Mireo_ClientEntity_DestructibleLight::~Mireo_ClientEntity_DestructibleLight()
{
    // The photon and the sprite belong to this object and are given back with it.
    GoOut();
    s_xLightList.Remove( this );
}

void Mireo_ClientEntity_DestructibleLight::Process()
{
    if ( GetHealth() <= 0.0f )
        GoOut();
}

bool Mireo_ClientEntity_DestructibleLight::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage || pxMessage->GetMsgID() != MIREO_MSG_CLIENTUPDATE )
        return false;

    // A record that can't be read or holds bad numbers is dropped whole, yet the message still
    // counts as handled.
    if ( Mireo_Message_DestructibleLight_Update xState; ReadUpdate( *pxMessage, xState ) && IsSoundLight( xState.m_xLight ) )
    {
        ApplyUpdate( xState.m_xObject, pxMessage->m_fSentTime );
        Shine( xState );
    }
    return true;
}

bool Mireo_ClientEntity_DestructibleLight::IsSoundLight( const Mireo_LampSettings& xLight )
{
    // Three unrelated numbers share a vector just to be tested by one IsFinite. Only NaN and
    // infinity are refused; negative values pass.
    const Mireo_Vector_3 xNumbers = { xLight.m_fRange, xLight.m_fBrightness, xLight.m_fGlowSetting };
    return MIREO_VERIFY( xNumbers.IsFinite() && xLight.m_xColour.IsFinite() && xLight.m_xBox.GetSize().IsFinite(),
                         "update of a light holds impossible numbers" );
}

Mireo_Vector_3 Mireo_ClientEntity_DestructibleLight::ToPhotonColour( const Mireo_Vector_3& xColour, float fBrightness )
{
    // A channel of 255 at brightness 1 becomes 0.5, and at brightness 2 it becomes 1. Nothing is
    // clamped here.
    return xColour * ( fBrightness / LIGHT_FULL_COLOUR * LIGHT_PHOTON_SCALE );
}

void Mireo_ClientEntity_DestructibleLight::Shine( const Mireo_Message_DestructibleLight_Update& xState )
{
    // Without this an update for a dead lamp would bring back the light that GoOut took away.
    if ( GetHealth() <= 0.0f )
        return;

    const Mireo_LampSettings& xLight = xState.m_xLight;
    // The box is set only when the photon is created; later updates change position, range and
    // colour. If Create gives null, the glow is still updated and the next Shine tries again.
    if ( !m_pxPhoton && ( m_pxPhoton = Mireo_Photon::Create() ) && ( xLight.m_ucFlags & MIREO_LIGHT_USES_BOX ) )
    {
        m_pxPhoton->m_uFlags |= Mireo_Photon::FLAG_HAS_BOX;
        m_pxPhoton->SetBox( xLight.m_xBox );
    }
    if ( m_pxPhoton )
    {
        m_pxPhoton->m_xPosition = GetLastReportedPosition();
        m_pxPhoton->m_fRange = xLight.m_fRange;
        m_pxPhoton->m_xColour = ToPhotonColour( xLight.m_xColour, xLight.m_fBrightness );
    }
    UpdateGlow( GetLastReportedPosition(), xLight );
}

void Mireo_ClientEntity_DestructibleLight::UpdateGlow( const Mireo_Vector_3& xPosition, const Mireo_LampSettings& xLight )
{
    // An update may also withdraw the glow, and then the sprite goes.
    if ( !( xLight.m_ucFlags & MIREO_LIGHT_HAS_GLOW ) )
        return ReleaseGlow();

    if ( m_iGlowSprite == MIREO_INVALID_HANDLE )
        m_iGlowSprite = Mireo_GlowSprite_System::Create();
    Mireo_GlowSprite* const pxSprite = GetGlowSprite();
    if ( !pxSprite )
        return;

    // Without the photon's half scale, and cut at 1 for each channel below: 255 at brightness 2
    // gives 2 and is shown as 1.
    const Mireo_Vector_3 xColour = xLight.m_xColour * ( xLight.m_fBrightness / LIGHT_FULL_COLOUR );
    pxSprite->SetPosition( xPosition );
    pxSprite->m_fSize = xLight.m_fGlowSetting;
    pxSprite->m_iTextureID = Mireo_TextureManagement::FindTextureByHash( xLight.m_uGlowTexture );
    Mireo_GlowSprite_System::SetNoDistanceLimit( m_iGlowSprite, xLight.m_ucFlags & MIREO_LIGHT_GLOW_WITHOUT_LIMIT );
    Mireo_GlowSprite_System::SetColour( m_iGlowSprite, std::min( xColour.x, 1.0f ), std::min( xColour.y, 1.0f ),
                                        std::min( xColour.z, 1.0f ) );
}

Mireo_GlowSprite* Mireo_ClientEntity_DestructibleLight::GetGlowSprite() const
{
    // Null both without a handle and when the system has no sprite for it, so callers test the
    // result.
    return m_iGlowSprite != MIREO_INVALID_HANDLE ? Mireo_GlowSprite_System::GetGlowSprite( m_iGlowSprite ) : nullptr;
}

void Mireo_ClientEntity_DestructibleLight::ReleaseGlow()
{
    if ( m_iGlowSprite != MIREO_INVALID_HANDLE )
        Mireo_GlowSprite_System::Release( m_iGlowSprite );
}

void Mireo_ClientEntity_DestructibleLight::GoOut()
{
    // The member is null before Release runs, so calling this on every frame of a dead lamp
    // releases the photon only once.
    if ( m_pxPhoton )
        Mireo_Photon::Release( std::exchange( m_pxPhoton, nullptr ) );
    ReleaseGlow();
}
