/*
 * Animates a lamp on the client by changing the photon and the glow sprite that its base class
 * owns. The create message supplies settings and later updates supply the server's state. On each
 * frame Process lets the base put out a dead lamp, then runs the flicker, the two cycles and the
 * following, in that order. Each Cycle is a small state machine that yields a share only while it
 * fades; an idle one leaves its value to the server's updates. Cutscenes act through SetOn, SetLit
 * and SetPlacement.
 */
#include "Entity/Object/Mireo_ClientEntity_AdvancedLight.h"

#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Mireo_Entity_System.h"
#include "Light/Mireo_Photon.h"
#include "SpecialFX/Mireo_GlowSprite_System.h"

namespace
{
using Settings = Mireo_AdvancedLightSettings;

// Around the first number, and not between the two: levels are tuned to that.
float DrawLightDuration( float fMin, float fMax )
{
    // For 2 and 4 the span is 2, so the draw lies around 2, from 1 to 3. Two equal numbers give
    // that number itself.
    return fMin + ( Mireo_Platform_Maths::RandomUnit() - 0.5f ) * ( fMax - fMin );
}
}

// ---- Life ----

Mireo_ClientEntity_AdvancedLight::Mireo_ClientEntity_AdvancedLight()
{
    m_usClassification = MireoEntityClass_AdvancedLight;
    s_xAdvancedLightList.Add( this );
}

Mireo_ClientEntity_AdvancedLight::~Mireo_ClientEntity_AdvancedLight()
{
    s_xAdvancedLightList.Remove( this );
}

// ---- Frame ----

void Mireo_ClientEntity_AdvancedLight::Process()
{
    Mireo_ClientEntity_DestructibleLight::Process();
    // Health comes before the photon in this test: a lamp that was shot out has none, and that
    // must not be reported as an error.
    if ( GetHealth() <= 0.0f || HasRenderableFlag( RENDERABLE_HIDDEN ) ||
         !MIREO_VERIFY( m_pxPhoton, "ERROR - Photon pointer is invalid!" ) )
        return;
    // The flicker timer and both cycles stand still while the lamp is off, and go on from there.
    if ( !m_bOn )
        return SetLit( false );

    Flicker();
    RunCycles();
    Follow();
    // After Follow, so that the light is where the lamp stands on this frame and not on the last.
    m_pxPhoton->m_xPosition = GetPosition();
}

void Mireo_ClientEntity_AdvancedLight::Flicker()
{
    m_fFlickerTimer += Mireo_Timers::GetGameFrameTime();
    if ( m_fFlickerPeriod == MIREO_LIGHT_NEVER )
        return SetLit( true );
    // Nothing is set while a period runs, so the lamp keeps the state it has until the period
    // ends.
    if ( m_fFlickerTimer <= m_fFlickerPeriod )
        return;

    const bool bWasLit = m_pxPhoton->m_uFlags & Mireo_Photon::FLAG_ACTIVE;
    // The new period is for the state about to begin: a lamp that was lit draws from the times for
    // being off.
    m_fFlickerPeriod = bWasLit ? DrawLightDuration( m_xSettings.m_fMinTimeOff, m_xSettings.m_fMaxTimeOff )
                               : DrawLightDuration( m_xSettings.m_fMinTimeOn, m_xSettings.m_fMaxTimeOn );
    m_fFlickerTimer = 0.0f;
    SetLit( !bWasLit );
}

void Mireo_ClientEntity_AdvancedLight::RunCycles()
{
    // Without a share the photon keeps the last value written, which is how a finished fade holds
    // its result while the cycle rests.
    if ( const auto fShare =
             m_xColourCycle.Advance( m_xSettings.m_xColourTimes, m_xSettings.HasFlag( Settings::REPEAT_COLOUR ) ) )
        m_pxPhoton->m_xColour = Mireo_Maths::Lerp( m_xSettings.m_xSecondColour, m_xSettings.m_xFirstColour, *fShare );
    if ( const auto fShare = m_xRangeCycle.Advance( m_xSettings.m_xRangeTimes, m_xSettings.HasFlag( Settings::REPEAT_RANGE ) ) )
        m_pxPhoton->m_fRange = Mireo_Maths::Lerp( m_xSettings.m_fFirstRange, m_xSettings.m_fSecondRange, *fShare );
}

void Mireo_ClientEntity_AdvancedLight::Follow()
{
    // The cast gives null both for an entity that isn't there and for one that isn't a physical
    // object. The lamp then stays where it is.
    const auto* const pxFollowed =
        dynamic_cast<Mireo_ClientEntity_PhysicalObject*>( Mireo_Entity_System::FindClientEntity( m_xSettings.m_uFollowedGuid ) );
    if ( !pxFollowed )
        return;

    const bool bTurns = m_xSettings.HasFlag( Settings::OFFSET_TURNS );
    Mireo_Matrix_3x3 xOrientation = pxFollowed->GetOrientation();
    // With OFFSET_TURNS the offset is in the followed object's own axes, otherwise in the world's.
    // A marker, if set, is asked afterwards with these values already filled in.
    Mireo_Vector_3 xPosition =
        pxFollowed->GetPosition() + ( bTurns ? xOrientation * m_xSettings.m_xOffset : m_xSettings.m_xOffset );
    if ( m_xSettings.m_uMarkerHash != MIREO_HASH_ID_UNSET )
        pxFollowed->GetShapeInstance().GetMarkerTransform( m_xSettings.m_uMarkerHash, &xPosition, &xOrientation );
    SetPlacement( xPosition, bTurns ? xOrientation : Mireo_Matrix_3x3{ GetOrientation() } );
}

std::optional<float> Mireo_ClientEntity_AdvancedLight::Cycle::Advance( const Mireo_LightCycleTimes& xTimes, bool bRepeats )
{
    if ( xTimes.IsIdle() )
    {
        // Forgets the state, so that the cycle begins at AT_START if it is given times again.
        m_eState = IDLE;
        return std::nullopt;
    }
    if ( m_eState == IDLE )
        Enter( AT_START, xTimes.m_fMinStart, xTimes.m_fMaxStart );

    m_fTimer += Mireo_Timers::GetGameFrameTime();
    // Stops at 1 when a frame overshoots the end, and never divides by a duration of 0.
    const float fDone = m_fTimer < m_fDuration ? m_fTimer / m_fDuration : 1.0f;
    // Remembered from before MoveOn, so the frame that ends a fade still reports its final value:
    // 1 going down, 0 going up. Otherwise the fade would stop just short.
    const State eState = m_eState;
    if ( m_fTimer > m_fDuration && m_fDuration != MIREO_LIGHT_NEVER )
        MoveOn( xTimes, bRepeats );

    if ( eState == AT_START || eState == AT_END )
        return std::nullopt;
    return eState == FADING_DOWN ? fDone : 1.0f - fDone;
}

void Mireo_ClientEntity_AdvancedLight::Cycle::MoveOn( const Mireo_LightCycleTimes& xTimes, bool bRepeats )
{
    // The round is AT_START, FADING_DOWN, AT_END, FADING_UP and back. Without bRepeats no branch
    // is taken at AT_END, and the cycle rests there.
    if ( m_eState == AT_START )
        Enter( FADING_DOWN, xTimes.m_fMinFadeDown, xTimes.m_fMaxFadeDown );
    else if ( m_eState == FADING_DOWN )
        Enter( AT_END, xTimes.m_fMinEnd, xTimes.m_fMaxEnd );
    else if ( m_eState == FADING_UP )
        Enter( AT_START, xTimes.m_fMinStart, xTimes.m_fMaxStart );
    else if ( bRepeats )
        Enter( FADING_UP, xTimes.m_fMinFadeUp, xTimes.m_fMaxFadeUp );
}

void Mireo_ClientEntity_AdvancedLight::Cycle::Enter( State eState, float fMinSeconds, float fMaxSeconds )
{
    m_eState = eState;
    m_fTimer = 0.0f;
    m_fDuration = DrawLightDuration( fMinSeconds, fMaxSeconds );
}

// ---- Events ----

bool Mireo_ClientEntity_AdvancedLight::HandleMessage( const Mireo_Message* pxMessage )
{
    // The update is handled here and not passed to the base, because its record for this lamp also
    // holds the switch.
    switch ( pxMessage ? pxMessage->GetMsgID() : uint16_t{ MIREO_MSG_NONE } )
    {
    case MIREO_MSG_ADVANCEDLIGHT_CLIENTCREATE: OnCreateMessage( *pxMessage ); return true;
    case MIREO_MSG_CLIENTUPDATE: OnUpdateMessage( *pxMessage ); return true;
    default: return false;
    }
}

void Mireo_ClientEntity_AdvancedLight::OnCreateMessage( const Mireo_Message& xMessage )
{
    Mireo_Message_AdvancedLight_Create xCreate;
    if ( !MIREO_VERIFY( xMessage.Read( xCreate ), "Couldn't access message data!" ) ||
         !IsSoundLight( xCreate.m_xState.m_xLight ) )
        return;

    // First of all, as Shine reads the health and the last reported position.
    ApplyUpdate( xCreate.m_xState.m_xObject, xMessage.m_fSentTime );
    m_xSettings = xCreate.m_xSettings;
    // Converted once, so that RunCycles can write the blended colour straight to the photon.
    for ( Mireo_Vector_3* pxColour : { &m_xSettings.m_xFirstColour, &m_xSettings.m_xSecondColour } )
        *pxColour = ToPhotonColour( *pxColour, xCreate.m_xState.m_xLight.m_fBrightness );
    m_fFlickerPeriod = DrawLightDuration( m_xSettings.m_fMinTimeOn, m_xSettings.m_fMaxTimeOn );
    Shine( xCreate.m_xState );
}

void Mireo_ClientEntity_AdvancedLight::OnUpdateMessage( const Mireo_Message& xMessage )
{
    Mireo_Message_AdvancedLight_Update xUpdate;
    const Mireo_LampSettings& xLight = xUpdate.m_xState.m_xLight;
    if ( !MIREO_VERIFY( xMessage.Read( xUpdate ), "Couldn't access message data!" ) || !IsSoundLight( xLight ) )
        return;

    if ( !m_bIgnoresServer )
    {
        // While a cutscene holds the lamp, place and switch are left alone, but range and colour
        // below still follow the server.
        ApplyUpdate( xUpdate.m_xState.m_xObject, xMessage.m_fSentTime );
        m_bOn = xUpdate.m_ucOn & 1;
    }
    if ( !m_pxPhoton )
        return Shine( xUpdate.m_xState ); // one that was shot out is whole again in the next round

    // Only for an idle cycle; a running one would have its value overwritten by each update. The
    // glow sprite is not refreshed on this path, only by Shine.
    if ( m_xRangeCycle.IsIdle() )
        m_pxPhoton->m_fRange = xLight.m_fRange;
    if ( m_xColourCycle.IsIdle() )
        m_pxPhoton->m_xColour = ToPhotonColour( xLight.m_xColour, xLight.m_fBrightness );
}

void Mireo_ClientEntity_AdvancedLight::SetOn( bool bOn )
{
    // Kept as well as shown, for Process would undo SetLit alone on the next frame if m_bOn said
    // otherwise.
    m_bOn = bOn;
    SetLit( bOn );
}

void Mireo_ClientEntity_AdvancedLight::SetLit( bool bLit )
{
    // The photon's bit means lit and the sprite's means off, hence the opposite values below.
    // Either of the two may be missing.
    const auto fnSetBit = []( uint32_t& uFlags, uint32_t uBit, bool bOn ) { uFlags = bOn ? uFlags | uBit : uFlags & ~uBit; };
    if ( m_pxPhoton )
        fnSetBit( m_pxPhoton->m_uFlags, Mireo_Photon::FLAG_ACTIVE, bLit );
    if ( Mireo_GlowSprite* const pxSprite = GetGlowSprite() )
        fnSetBit( pxSprite->m_uFlags, Mireo_GlowSprite::FLAG_OFF, !bLit );
}

void Mireo_ClientEntity_AdvancedLight::SetPlacement( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation )
{
    SetPositionAndOrientation( xPosition, xOrientation );
    // Shape, photon and sprite each hold a position of their own, so all are moved together with
    // the entity.
    m_xShapeInstance.SetPositionAndOrientation( xPosition, xOrientation );
    if ( m_pxPhoton )
        m_pxPhoton->m_xPosition = xPosition;
    if ( Mireo_GlowSprite* const pxSprite = GetGlowSprite() )
        pxSprite->SetPosition( xPosition );
}
