/*
 * Decides in each update who gets a name over his head, in what colour and how opaque, and draws
 * the names where the heads appear on the screen. In a local game the group's first tag follows
 * whoever the player's server half says is aimed at. In a network game it hands tags to the other
 * players, picks the one under the crosshair, and then sets the opacity of each tag, which depends
 * on that pick. A tag holds its person by guid and looks him up anew in each step, so one who has
 * gone simply frees it.
 */
#include "Hud/Tovak_HUD_NameTag.h"

#include "Animation/Tovak_Animation.h"
#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_Human.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_ProfileData.h"
#include "Los/Tovak_LOS.h"
#include "Network/Mireo_Network.h"

namespace
{
constexpr float NAME_TAG_SCALE = 0.4f;
// Up is negative y, so this lifts the text off the head point.
constexpr Mireo_Vector_3 NAME_TAG_ABOVE_HEAD = { 0.0f, -0.25f, 0.0f }; // where the text stands
constexpr float NAME_TAG_LEAST_DEPTH = 1.0f;                           // metres ahead of the camera
// The cosine of 60 degrees: a head further than that from the view direction gets an opacity of 0.
constexpr float NAME_TAG_WIDEST_COSINE = 0.5f;                         // off the camera's axis
constexpr float NAME_TAG_PICK_SECONDS = 0.1f;
constexpr float NAME_TAG_SECONDS_AFTER_DEATH = 10.0f;
constexpr int NAME_TAG_TEXT_MARKSMAN = 77;
constexpr int NAME_TAG_MARKSMAN_VARIANTS[] = { 3, 11 };

const Mireo_CameraRecord& NameTag_GetCamera( const Tovak_PlayerEntity& xPlayer )
{
    return Mireo_Camera::GetCamera( xPlayer.GetCameraIndex() );
}
}

Tovak_HUD_NameTag::Tovak_HUD_NameTag() : Tovak_HUD_TextItem( ALIGN_CENTRE | MIREO_TEXTFORMAT_BOTTOM, NAME_TAG_SCALE )
{
    m_uModes = TOVAK_HUD_ALWAYS;
}

// Clearing the opacity keeps a new person from inheriting the last one's fade. Calling it again
// for the same person hides him too, unless Show follows with an opacity above 0.
void Tovak_HUD_NameTag::Track( uint32_t uGuid )
{
    m_uGuid = uGuid;
    m_fOpacity = 0.0f;
    SetAlpha( 0 );
}

// An opacity above 0 takes effect at once; 0 lets the last one run down while the text stays as it
// was. Expects at most 1, since the alpha is 255 times as much.
void Tovak_HUD_NameTag::Show( float fOpacity )
{
    const Tovak_ClientEntity_Human* const pxHuman = Tovak_ClientEntity_Human::FindByGuid( m_uGuid );
    if ( !pxHuman )
        return Track( MIREO_GUID_UNREGISTERED );

    if ( fOpacity > 0.0f )
    {
        // The dead show at half strength: 1.0 becomes 0.5 and an alpha of 127.
        m_fOpacity = pxHuman->IsDead() ? fOpacity / 2 : fOpacity;
        SetName( *pxHuman );
    }
    else
    {
        // Loses 1 for each second of game time, so a full tag is gone after a second and one at
        // 0.5 after half a second.
        m_fOpacity = std::max( m_fOpacity - Mireo_Timers::GetGameFrameTime(), 0.0f );
    }
    SetAlpha( static_cast<int>( m_fOpacity * 255.0f ) );
}

void Tovak_HUD_NameTag::SetName( const Tovak_ClientEntity_Human& xHuman )
{
    if ( const Tovak_ClientEntity_Player* const pxPlayer = Tovak_ClientEntity_Player::FindByGuid( m_uGuid ) )
    {
        // Co-op prefers the name in a local player's profile. Without such a player or profile,
        // and in other modes, the network's name for the guid serves.
        const Tovak_PlayerEntity* const pxLocal = Tovak_Game_Mode::IsGameCoop() ? pxPlayer->GetLocalPlayer() : nullptr;
        return SetText( pxLocal && pxLocal->GetProfile() ? pxLocal->GetProfile()->m_wszName
                                                         : Mireo_Network::GetPlayerName( m_uGuid ) );
    }

    // The variant is read from the server half. Where that isn't found, a marksman goes by the
    // name for his skin, like anyone else.
    const Tovak_ServerEntity_Human* const pxServerHalf = Tovak_ServerEntity_Human::FindByGuid( m_uGuid );
    const bool bMarksman =
        pxServerHalf && std::ranges::count( NAME_TAG_MARKSMAN_VARIANTS, pxServerHalf->m_iCharacterVariant ) > 0;
    SetText( Mireo_LocalisedText::GetText( bMarksman ? NAME_TAG_TEXT_MARKSMAN
                                                     : Tovak_Animation::GetCharacterNameTextId( xHuman.GetSkinType() ) ) );
}

// Placed only now: the camera moves after the HUD's update.
bool Tovak_HUD_NameTag::Draw()
{
    const Tovak_ClientEntity_Human* const pxHuman = Tovak_ClientEntity_Human::FindByGuid( m_uGuid );
    if ( !pxHuman )
        return false;

    Mireo_Vector_3 xPoint = pxHuman->GetHeadPoint() + NAME_TAG_ABOVE_HEAD;
    // Works in place: x and y become the place on the screen, while z is the depth that is tested
    // below. Without that test, someone behind the camera could still have his name on the screen.
    Mireo_Camera::ProjectToScreen( xPoint, false );
    Place( { xPoint.x, xPoint.y }, false );
    return xPoint.z >= NAME_TAG_LEAST_DEPTH && Tovak_HUD_TextItem::Draw();
}

// A local game needs at least one tag before the first update with a body, as ShowLookTarget takes
// the front one unasked.
void Tovak_HUD_NameTagGroup::AddTags( int iNumber )
{
    for ( int i = 0; i < iNumber; ++i )
        m_apxTags.push_back( &AddChild<Tovak_HUD_NameTag>() );
}

void Tovak_HUD_NameTagGroup::Update()
{
    const Tovak_ClientEntity_Player* const pxBody = GetPlayer().GetClientEntity();
    if ( !pxBody )
    {
        // Without a body there is no team or aim to judge by. Freed tags start unseen when he has
        // one again.
        for ( Tovak_HUD_NameTag* const pxTag : m_apxTags )
            pxTag->Track( MIREO_GUID_UNREGISTERED );
        return;
    }
    if ( !Tovak_Game_Mode::IsGameNetworked() )
        return ShowLookTarget( *pxBody );

    AssignTags();
    Pick( *pxBody );
    for ( Tovak_HUD_NameTag* const pxTag : m_apxTags )
        ShowPlayer( *pxTag, *pxBody );
}

void Tovak_HUD_NameTagGroup::ShowLookTarget( const Tovak_ClientEntity_Player& xBody )
{
    Tovak_HUD_NameTag& xTag = *m_apxTags.front();
    // Only his server half knows who is under the scope; in a local game that is on this machine.
    const Tovak_ServerEntity_Player* const pxServerHalf = Tovak_ServerEntity_Player::FindByGuid( xBody.GetGuid() );
    const auto* const pxTarget = pxServerHalf ? Tovak_ClientEntity_Human::FindByGuid( pxServerHalf->GetAimedTarget() ) : nullptr;
    // Show rather than Track, so that the name of the last target fades out instead of vanishing.
    if ( !pxTarget || !Tovak_Game_Mode::IsAutoTargetingAllowed( xBody.GetGuid() ) )
        return xTag.Show( 0.0f );

    const int iSide = Tovak_Animation::GetCharacterTypeSide( pxTarget->GetSkinType() );
    // Runs in every update with a target and sets the opacity to 0, but the Show below puts it
    // back to full before anything is drawn.
    xTag.Track( pxTarget->GetGuid() );
    xTag.m_uColour =
        Tovak_Game_Mode::GetTeamColour( iSide, Tovak_Game_Mode::AreOpponents( xBody.GetTeam(), pxTarget->GetTeam() ) );
    xTag.Show( 1.0f );
}

void Tovak_HUD_NameTagGroup::AssignTags()
{
    // A free tag tracks MIREO_GUID_UNREGISTERED, so the same search finds a player's tag or a free
    // one.
    const auto fnFind = [this]( uint32_t uGuid ) {
        return std::ranges::find( m_apxTags, uGuid, &Tovak_HUD_NameTag::GetTrackedGuid );
    };
    // A player keeps his tag from one update to the next, until ShowPlayer or Show frees it. Those
    // left over when no tag is free are tried again in the next update.
    Tovak_ClientEntity_Player::s_xPlayerList.ForEach( [&]( const Tovak_ClientEntity_Player& xOther ) {
        if ( xOther.GetGuid() == GetPlayer().GetGuid() || fnFind( xOther.GetGuid() ) != m_apxTags.end() )
            return;
        if ( const auto xFree = fnFind( MIREO_GUID_UNREGISTERED ); xFree != m_apxTags.end() )
            ( *xFree )->Track( xOther.GetGuid() );
    } );
}

// The player's own target goes first. Otherwise a ray along the view finds one, and between two
// rays the last pick stands: at 60 frames a second there is a new one about every sixth frame.
void Tovak_HUD_NameTagGroup::Pick( const Tovak_ClientEntity_Player& xBody )
{
    m_fSecondsToPick -= Mireo_Timers::GetGameFrameTime();
    if ( GetPlayer().GetTargetGuid() != MIREO_GUID_UNREGISTERED )
    {
        m_uPicked = GetPlayer().GetTargetGuid();
    }
    else if ( m_fSecondsToPick <= 0.0f )
    {
        m_fSecondsToPick = NAME_TAG_PICK_SECONDS;
        const Mireo_CameraRecord& xCamera = NameTag_GetCamera( GetPlayer() );
        const Mireo_LOS_InputData xRay = { xCamera.m_xPosition, xCamera.m_xOrientation.GetColumn( 2 ), xBody.GetGuid() };
        // This may be something other than a player. It then matches no guid in GetOpacity, and
        // nobody counts as picked.
        m_uPicked = Tovak_LOS::TestWorldAndEntities( xRay, MIREO_GUID_UNREGISTERED, false ).m_uHitEntity;
    }
}

void Tovak_HUD_NameTagGroup::ShowPlayer( Tovak_HUD_NameTag& xTag, const Tovak_ClientEntity_Player& xBody ) const
{
    const Tovak_ClientEntity_Player* const pxOther = Tovak_ClientEntity_Player::FindByGuid( xTag.GetTrackedGuid() );
    // Freed at once, without a fade. A free tag ends up here as well, since it finds no player.
    if ( !pxOther || pxOther->IsHidden() || ( pxOther->IsDead() && pxOther->GetDeadTime() > NAME_TAG_SECONDS_AFTER_DEATH ) )
        return xTag.Track( MIREO_GUID_UNREGISTERED );

    const bool bOpponent = Tovak_Game_Mode::AreOpponents( xBody.GetTeam(), pxOther->GetTeam() );
    xTag.m_uColour = Tovak_Game_Mode::GetTeamColour( pxOther->GetTeam(), bOpponent );
    // With a colour of 0 the mode wants no name for this player at all.
    if ( xTag.m_uColour == 0 )
        xTag.Track( MIREO_GUID_UNREGISTERED );
    else
        xTag.Show( GetOpacity( *pxOther, xBody, bOpponent ) );
}

// The cheap tests come first, so that a ray is cast only for someone who is in view, whom the
// rules show, and whom a wall would matter for.
float Tovak_HUD_NameTagGroup::GetOpacity( const Tovak_ClientEntity_Player& xOther, const Tovak_ClientEntity_Player& xBody,
                                          bool bOpponent ) const
{
    const Mireo_CameraRecord& xCamera = NameTag_GetCamera( GetPlayer() );
    const Mireo_LOS_InputData xRay = Mireo_LOS_InputData::Between( xCamera.m_xPosition, xOther.GetHeadPoint(), xBody.GetGuid() );
    const float fDistance = xRay.m_fMaxLength;
    if ( Mireo_Vector_3::DotProduct( xRay.m_xDirection, xCamera.m_xOrientation.GetColumn( 2 ) ) < NAME_TAG_WIDEST_COSINE )
        return 0.0f;

    const Tovak_Player_Marker_Rules& xRules = Tovak_Game_Mode::GetModeOptions().m_xRules.m_xMarkers;
    const Tovak_Marker_View eView = xRules.ChooseView( xBody.IsDead() || xBody.IsHidden(), GetPlayer().IsInFirstPersonMode(),
                                                       GetPlayer().IsInBinocularMode() );
    const bool bPicked = xOther.GetGuid() == m_uPicked;
    bool bOutOfSight = false;
    // The picked player skips both the visibility rules and the ray.
    if ( !bPicked )
    {
        const auto [bShown, bThroughWalls] = xRules.GetVisibility( bOpponent, eView, fDistance );
        if ( !bShown )
            return 0.0f;
        // In sight means that the ray to his head hits him before anything else. Being out of
        // sight doesn't hide him here; the rules weigh it in the opacity.
        bOutOfSight =
            !bThroughWalls && Tovak_LOS::TestWorldAndEntities( xRay, xOther.GetGuid(), false ).m_uHitEntity != xOther.GetGuid();
    }
    return xRules.GetOpacity( bOpponent, eView, fDistance, bPicked, bOutOfSight, xOther.GetStatus().m_fConcealment );
}
