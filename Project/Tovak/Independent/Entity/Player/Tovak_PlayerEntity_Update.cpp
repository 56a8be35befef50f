/*
 * Carries the player through one frame: it reads his keys, takes over health and surroundings from
 * his body, sends his commands and refreshes HUD, sounds and menus. Process ends up in UpdateLocal
 * for either kind of game; UpdateMultiplayer wraps it with the hit count, the deadcam and the
 * choice of whom to watch. UpdateLocal then picks UpdatePlaying, or the shorter
 * UpdatePausedInNetworkGame. The steps pass data on through m_xState, so their order counts:
 * UpdateSurroundings refreshes health and timers before later steps read them. GetClientEntity may
 * give null, and each step that uses the body has an answer for that.
 */
#include "Entity/Player/Tovak_PlayerEntity.h"

#include "Camera/Tovak_Camera_Effects_System.h"
#include "Camera/Tovak_Camera_System.h"
#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Event/Tovak_BulletCamera.h"
#include "Entity/Event/Tovak_ClientEntity_BulletCam.h"
#include "Entity/Event/Volume/Tovak_ClientEntity_BuildingVolume.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerAmbience.h"
#include "Entity/Player/Tovak_PlayerConsoles.h"
#include "Entity/Tovak_Message_Human.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Hud/Tovak_HUD_Item.h"
#include "Hud/Tovak_WeaponPickupCache.h"
#include "Interface/Tovak_Inventory_Mode.h"
#include "Multiplayer/Mireo_Multiplayer_Comms_System.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Network/Tovak_Message_Player.h"
#include "Sound/Tovak_Sound.h"
#include "SpecialFX/Mireo_Extended_Particle_Rain_System.h"
#include "Weapons/Tovak_Weapon_System_Client.h"

namespace
{
constexpr float PLAYER_HITS_FORGOTTEN_SECONDS = 30.0f;
constexpr float PLAYER_UNDER_FIRE_SECONDS = 8.0f; // longer than soldiers reload

constexpr float PLAYER_VISIBILITY_STEPS = 5.0f;
constexpr int PLAYER_BEST_VISIBILITY_LEVEL = 3;
constexpr float PLAYER_VISIBILITY_HOLD_SECONDS = 2.0f; // so that the HUD doesn't flicker

constexpr int PLAYER_SOUND_CHAT_OPENED = 2002;
constexpr int PLAYER_SOUND_CHAT_REFUSED = 2003;
}

void Tovak_PlayerEntity::Process()
{
    if ( !m_pxCameraSystem )
        return;

    if ( Tovak_Game_Mode::IsGameNetworked() )
        UpdateMultiplayer();
    else
        UpdateLocal();
}

void Tovak_PlayerEntity::UpdateMultiplayer()
{
    // Being alive clears the refusal; this line can never set it.
    m_xState.m_bRespawnRefused &= !IsAlive();
    // Death forgets the hits, and so do more than 30 seconds without a new one. UpdateSurroundings
    // advances that time later in the frame, so the value tested here is still the one from the
    // frame before.
    if ( !IsAlive() || m_xState.m_fSecondsSinceHit > PLAYER_HITS_FORGOTTEN_SECONDS )
        m_xState.m_iHitCounter = 0;

    if ( GetMultiplayerState() == TovakPlayer_Deadcam )
        m_xViewing.m_fDeadcamSeconds += Mireo_Timers::GetFrameTime();
    UpdateLocal();
    if ( GetMultiplayerState() == TovakPlayer_Deadcam || GetMultiplayerState() == TovakPlayer_Respawning )
        ChooseSpectateTarget();
}

// Who presses on as a film ends, or while the game is still dark after it, means the film: his shot would alarm everybody.
void Tovak_PlayerEntity::KeepKeysOfFilm() const
{
    constexpr float NEXT_PRESS_SECONDS = 0.35f;
    const bool bDark = Tovak_Camera_Effects_System::IsDark();
    if ( bDark || Tovak_ClientEntity_BulletCam::s_pxBulletCamInstance )
    {
        for ( const Tovak_Action eAction : { TOVAK_ACTION_SCOPE, TOVAK_ACTION_SCOPE_2 } )
            Mireo_Input_System::KeepKey( GetKey( eAction ), NEXT_PRESS_SECONDS, MIREO_KEY_TIME_FROM_PRESS );
    }
    // Fire and menu are kept only in the dark, the scope keys during the film as well.
    // UpdateMenuKeys asks IsKept about the menu key later in the same frame, so this has to run
    // before it.
    if ( bDark )
    {
        for ( const Tovak_Action eAction : { TOVAK_ACTION_FIRE, TOVAK_ACTION_MENU } )
            Mireo_Input_System::KeepKey( GetKey( eAction ), 0.0f );
    }
}

// While a game that isn't networked is paused, neither branch in the middle runs, so no commands
// are sent and the HUD isn't updated. The steps around them still run, and UpdateMenuKeys must be
// among them, since the map key can end the pause there.
void Tovak_PlayerEntity::UpdateLocal()
{
    KeepKeysOfFilm();
    m_pxInventoryMode->Update();
    UpdateLean();
    UpdateSurroundings();
    ScanAimTargets();

    if ( !Tovak_Game_Core::IsPaused() )
        UpdatePlaying();
    else if ( Tovak_Game_Mode::IsGameNetworked() )
        UpdatePausedInNetworkGame();

    UpdateAmbientSounds();
    UpdateMenuKeys();
    // Adds one only in the frame in which he dies. With health 12 in the last frame and 0 now, the
    // sum is true and adds 1; the next line stores the 0, so the following frame adds nothing.
    // Swapping the two lines would lose the death.
    m_xState.m_iDeaths += !IsAlive() && m_xState.m_fHealthLastFrame > 0.0f;
    m_xState.m_fHealthLastFrame = m_xState.m_fHealth;
    ReselectItem();
}

// The commands go before the aim: building them turns the view.
void Tovak_PlayerEntity::UpdatePlaying()
{
    PlayHeartbeat();
    UpdateBreathTimer();
    m_xWish.Update( Mireo_Timers::GetGameFrameTime() );
    UpdatePostureInput();
    UpdateCameraDistance();
    UpdateFirstPersonMode();
    // Taken before SendCommands turns the view, so that UpdateAim works with the view from before
    // that turn.
    const Tovak_View xShownView = GetView();
    SendCommands();
    UpdateAim( xShownView );
    UpdateCarryMode();
    UpdateAimBlocked();
    if ( m_pxHUD )
        m_pxHUD->Update();
    UpdateHeartRate();
    UpdateScopeBlur();
    if ( Tovak_Game_Mode::IsGameNetworked() )
        UpdateChatKeys();
    else
        UpdateVisibilityLevel();
}

// The world goes on behind the menu, and his body must hear that no key is down.
void Tovak_PlayerEntity::UpdatePausedInNetworkGame()
{
    PlayHeartbeat();
    UpdateBreathTimer();
    UpdateCameraDistance();
    SendCommands();
    if ( m_pxHUD )
        m_pxHUD->Update();
    UpdateHeartRate();
}

// Both the playing and the paused path send through here. Nothing goes out before the game is
// joined.
void Tovak_PlayerEntity::SendCommands()
{
    if ( m_pxCameraSystem && Tovak_Game_Client::IsGameJoined() )
        Tovak_Message_Player::UpdateCommands( *this );
}

bool Tovak_PlayerEntity::CanLean() const
{
    if ( !IsAlive() || IsDirectorActionPending() )
        return false;

    const Tovak_ClientEntity_Player* const pxBody = GetClientEntity();
    // Without a body only the checks above count. With one, anything that already claims it rules
    // leaning out: a wound, being carried, an animation that roots him, laying wire, a puppet
    // animation or hugging a wall.
    return !pxBody || ( !pxBody->IsWounded() && !pxBody->IsCarried() && !pxBody->IsRootedByAnimation() &&
                        !pxBody->HasAnimFlag( TovakHuman_LayingWire ) && pxBody->GetPuppetAnim() == TOVAK_ANIM_NULL &&
                        pxBody->GetWallHugState() == TovakWallHug_None );
}

void Tovak_PlayerEntity::UpdateLean()
{
    // Leaning is for games that aren't networked, in first person or while the bullet camera runs.
    // When it isn't allowed, the update below still runs each frame, but is told that neither key
    // is held.
    const bool bMayLean =
        !Tovak_Game_Mode::IsGameNetworked() && ( IsInFirstPersonMode() || Tovak_BulletCamera::IsRunning() ) && CanLean();
    m_xLean.Update( bMayLean && IsHeld( TOVAK_ACTION_LEAN_LEFT ), bMayLean && IsHeld( TOVAK_ACTION_LEAN_RIGHT ),
                    Mireo_Timers::GetGameFrameTime() );
}

// What he takes over from his body and from the world, and what merely ages.
void Tovak_PlayerEntity::UpdateSurroundings()
{
    const float fSeconds = Mireo_Timers::GetGameFrameTime();
    m_xState.m_bInsideBuilding = Tovak_ClientEntity_BuildingVolume::IsPointInside( GetPosition() );
    m_xState.m_fIndoorFactor = Tovak_MoveRules::RampIndoorFactor( m_xState.m_fIndoorFactor, IsInsideBuilding(), fSeconds );

    const Tovak_ClientEntity_Player* const pxBody = GetClientEntity();
    // Without a body the last known health stays, and the weapon system is given the unregistered
    // GUID as its target.
    if ( pxBody )
        m_xState.m_fHealth = pxBody->GetHealth();
    m_pxWeaponSystem->SetTarget( pxBody ? pxBody->GetLookTargetGuid() : MIREO_GUID_UNREGISTERED );

    // Grows by game time in every frame, paused or not. IsUnderFire compares it with 8 seconds and
    // UpdateMultiplayer with 30.
    m_xState.m_fSecondsSinceHit += fSeconds;
    m_xState.m_xHits.Update( fSeconds );
    m_xState.m_xNearMisses.Update( fSeconds );
    m_pxPickupCache->Update();
    m_pxConsoles->Update( IsInScopeMode() && pxBody && pxBody->HasAnimFlag( TovakHuman_Reloading ) );
}

bool Tovak_PlayerEntity::IsUnderFire() const
{
    return IsAlive() && m_xState.m_fSecondsSinceHit < PLAYER_UNDER_FIRE_SECONDS;
}

void Tovak_PlayerEntity::UpdatePostureInput()
{
    // With a weapon on its way to his hands he neither lies down nor gets up: he does so afterwards. His body may be later with
    // it than his own machine, as when he goes back to the weapon that he was putting away. So it is while he puts a body down or
    // plants a charge, but not for as long as he might carry that body.
    const Tovak_Weapon* const pxWeapon = m_pxWeaponSystem->GetEquippedWeapon();
    const Tovak_ClientEntity_Player* const pxBody = GetClientEntity();
    // Wait has to come before Update, which handles the keys of this same frame. The last
    // condition is the one with a time limit: an animation request holds the posture back only
    // until PATIENCE_SECONDS have passed since the last change.
    if ( ( pxWeapon && pxWeapon->IsChangingHands() ) ||
         ( pxBody && pxBody->HasAnimFlag( TovakHuman_Slinging | TovakHuman_Unslinging ) ) ||
         ( pxBody && pxBody->GetAnimRequestFlag() && m_xPosture.GetSecondsSinceChange() < Tovak_Wish::PATIENCE_SECONDS ) )
        m_xPosture.Wait();

    // Either of the two keys will do. The posture handed over is the one his body is really in,
    // which may differ from the one asked for; his own is used only when there is no body.
    m_xPosture.Update( IsPressed( TOVAK_ACTION_POSTURE ) || IsPressed( TOVAK_ACTION_POSTURE_2 ),
                       IsHeld( TOVAK_ACTION_POSTURE ) || IsHeld( TOVAK_ACTION_POSTURE_2 ),
                       pxBody ? static_cast<TovakPosture>( pxBody->GetPosture() ) : GetPosture(), Mireo_Timers::GetFrameTime() );
}

// Repeated in every played frame while he carries a corpse, so an inventory or first person mode
// opened meanwhile is closed again.
void Tovak_PlayerEntity::UpdateCarryMode()
{
    if ( IsCarryingCorpse() )
        FreeHands();
}

void Tovak_PlayerEntity::FreeHands()
{
    m_pxInventoryMode->Close();
    if ( IsInFirstPersonMode() )
        m_pxCameraSystem->RestoreThirdPerson();
}

void Tovak_PlayerEntity::UpdateVisibilityLevel()
{
    const Tovak_ClientEntity_Player* const pxBody = GetClientEntity();
    if ( pxBody && m_xState.m_fSecondsToVisibilityChange <= 0.0f )
    {
        const bool bKeepingLow = pxBody->GetWallHugState() != TovakWallHug_None || pxBody->GetPosture() == TovakPosture_Prone;
        // The flag serves as the lower bound, 0 or 1, so who is prone or hugs a wall never drops
        // to level 0. A concealment of 0.05 gives 0.25 and rounds to 0, which becomes 1 for him if
        // he keeps low; 0.25 gives 1.25 and so 1; 0.8 gives 4, cut to 3.
        const int iLevel = std::clamp<int>( std::lround( pxBody->GetStatus().m_fConcealment * PLAYER_VISIBILITY_STEPS ),
                                            bKeepingLow, PLAYER_BEST_VISIBILITY_LEVEL );
        // The new level is stored in any case, but only a real change starts the two seconds in
        // which no other is worked out. While the level stays the same, it is worked out anew each
        // frame, and the first change shows at once.
        if ( std::exchange( m_xState.m_iVisibilityLevel, iLevel ) != iLevel )
            m_xState.m_fSecondsToVisibilityChange = PLAYER_VISIBILITY_HOLD_SECONDS;
    }
    m_xState.m_fSecondsToVisibilityChange -= Mireo_Timers::GetGameFrameTime();
}

// On release, so that the key isn't typed into the line.
void Tovak_PlayerEntity::UpdateChatKeys() const
{
    using Chat = Mireo_Multiplayer_Comms_System;
    // If several keys are released in one frame, the one for everybody wins, then the one for the
    // team, then the third.
    const bool bToAll = IsReleased( TOVAK_ACTION_CHAT );
    const bool bToTeam = IsReleased( TOVAK_ACTION_TEAM_CHAT );
    if ( !bToAll && !bToTeam && !IsReleased( TOVAK_ACTION_THIRD_CHAT ) )
        return;

    if ( Chat::GetSendDelay() > 0.0f )
    {
        Tovak_Sound::PlaySound( PLAYER_SOUND_CHAT_REFUSED );
        return;
    }
    // The team key alone does nothing in a game without teams. The sound below therefore depends
    // on whether a line is really being typed, not on the key.
    if ( bToAll || !bToTeam || Tovak_Game_Mode::IsTeamGame() )
        Chat::StartTyping( GetGuid(), bToAll ? MIREO_CHAT_EVERYBODY : bToTeam ? MIREO_CHAT_TEAM : MIREO_CHAT_ONE_PLAYER );
    if ( Chat::IsTyping() )
        Tovak_Sound::PlaySound( PLAYER_SOUND_CHAT_OPENED );
}

void Tovak_PlayerEntity::UpdateAmbientSounds()
{
    const Tovak_ClientEntity_Player* const pxBody = GetClientEntity();
    m_pxAmbience->Update( { .m_fSpeed = pxBody ? pxBody->GetVelocity().Magnitude() : 0.0f,
                            .m_bSheltered = m_pxRain && m_pxRain->IsCameraSheltered(),
                            .m_bInsideBuilding = IsInsideBuilding(),
                            .m_bFirstPerson = IsInFirstPersonMode() } );
}

void Tovak_PlayerEntity::UpdateMenuKeys()
{
    const bool bMapKey = IsPressed( TOVAK_ACTION_MAP_OR_SCORES );
    // While paused, the map key can only close the map or toggle the menu of the game mode. The
    // return keeps the same press from opening something again further down.
    if ( Tovak_Game_Core::IsPaused() )
    {
        if ( bMapKey && Tovak_Game_Core::IsMapScreenOpen() )
            Tovak_Game_Core::RequestResume();
        else if ( bMapKey && Tovak_Game_Core::GetPauseScreen() == TOVAK_PAUSE_SCREEN_MODE_MENU )
            Tovak_Game_Core::RequestModePauseMenu( TOVAK_PAUSE_REQUEST_TOGGLE );
        return;
    }

    const bool bNetworked = Tovak_Game_Mode::IsGameNetworked();
    if ( bMapKey && bNetworked )
        Tovak_Game_Core::RequestModePauseMenu( TOVAK_PAUSE_REQUEST_TOGGLE );
    // In a network game the menu opens even for the dead. Otherwise he must be alive and the key
    // not kept by KeepKeysOfFilm. Only one of menu and map is asked for here, and the menu comes
    // first.
    if ( IsPressed( TOVAK_ACTION_MENU ) && ( bNetworked || ( IsAlive() && !IsKept( TOVAK_ACTION_MENU ) ) ) )
        Tovak_Game_Core::RequestInGameMenu();
    else if ( bMapKey && !bNetworked )
        Tovak_Game_Core::RequestMap();

    // Done in each unpaused frame while he is dead, not just at the moment of death, and before
    // the breath key is looked at.
    if ( !IsAlive() )
    {
        SetHoldBreath( false );
        FreeHands();
    }
    UpdateBreathKey();
}

// Carries out a wish left in m_eItemToReselect. First person mode drops the wish; a missing body
// or having none of that item only puts it off, and it is tried again in the next frame.
void Tovak_PlayerEntity::ReselectItem()
{
    Tovak_Item_Type& eItem = m_xState.m_eItemToReselect;
    if ( IsInFirstPersonMode() )
        eItem = TOVAK_ITEM_NULL;
    if ( eItem == TOVAK_ITEM_NULL || m_pxWeaponSystem->GetNumber( eItem ) == 0 || !GetClientEntity() )
        return;

    // The item in his hands is selected first and the wanted one last, so the wanted one is what
    // remains selected. The exchange clears the wish, so this happens once.
    m_pxWeaponSystem->SelectItem( m_pxWeaponSystem->GetHeldItemType(), false );
    m_pxWeaponSystem->SelectItem( std::exchange( eItem, TOVAK_ITEM_NULL ), false );
}
