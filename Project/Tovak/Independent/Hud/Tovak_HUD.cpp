/*
 * Builds one player's tree of HUD items and looks up the pictures of his scoped rifle. Create
 * makes the root, has the shared sheets loaded into its context, and then passes the root to one
 * function for each group of items, which hang theirs below it by means of Hud_Add and a row of
 * the layout. The sheets must come first, because Hud_Add takes the texture index of an item out
 * of the context. Kind of game and number of local players are asked for while building, so a tree
 * fits the game in which it was made.
 */
#include "Hud/Tovak_HUD.h"

#include "Core/Mireo_Os.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Game/Tovak_Game_Mode.h"
#include "Hud/Tovak_HUD_Compass.h"
#include "Hud/Tovak_HUD_Crosshair.h"
#include "Hud/Tovak_HUD_HeartRate.h"
#include "Hud/Tovak_HUD_Inventory.h"
#include "Hud/Tovak_HUD_Layout.h"
#include "Hud/Tovak_HUD_MultiplayerGroup.h"
#include "Hud/Tovak_HUD_NameTag.h"
#include "Hud/Tovak_HUD_Optics.h"
#include "Hud/Tovak_HUD_OverheadMap.h"
#include "Hud/Tovak_HUD_Status.h"
#include "Hud/Tovak_HUD_ThrowArc.h"
#include "Hud/Tovak_HUD_Weapons.h"
#include "Interface/Tovak_Platform_HUD.h"
#include "Rendering/Mireo_TextureManagement.h"

namespace
{
namespace Rows = Tovak_HUD_Layout;

// The middle of the lower edge, so that a hand turns about its foot.
constexpr Mireo_Vector_2 HUD_HAND_PIVOT = { 0.5f, 1.0f };

// Gives the index for a file name, but loads nothing; that is left to the caller. The flag is set
// for a new name and never cleared, so one flag can gather the answer of many calls, and it has to
// start as false. It may be null.
int Hud_AddTexture( const char* szName, bool* pbAnyNew )
{
    bool bNew = false;
    const int iTexture = Mireo_TextureManagement::FindOrAddTexture( szName, MIREO_TEXTURE_GROUP_DEFAULT, &bNew );
    if ( bNew && pbAnyNew )
        *pbAnyNew = true;
    return iTexture;
}

// Hud_LoadSheets and GetRifleTexture both get the name from here. Were they to choose differently,
// the scope loaded in advance wouldn't be the one that is shown later.
const char* Hud_GetScopeFile( const Tovak_HUD_RifleFiles& xFiles )
{
    return Tovak_Game_Mode::GetNumberOfLocalPlayers() == 1 ? xFiles.m_szPicture : xFiles.m_szSplitScreenPicture;
}

// Registers all names first and loads them together at the end, if there is anything to load.
void Hud_LoadSheets( Tovak_HUD_Context& xContext )
{
    const bool bNetworked = Tovak_Game_Mode::IsGameNetworked();
    bool bAnyNew = false;
    // Entries before the panels aren't touched, nor is the radar's outside a networked game; these
    // keep the value they had in the context.
    for ( int iSheet = TOVAK_SHEET_PANELS; iSheet < TOVAK_NUMBER_OF_SHEETS; ++iSheet )
    {
        if ( iSheet != TOVAK_SHEET_RADAR || bNetworked )
            xContext.m_aiSheets[iSheet] = Hud_AddTexture( Tovak_HUD_Sheets::FILES[iSheet], &bAnyNew );
    }

    // Play can't wait while one of its scopes is loaded.
    constexpr Tovak_Item_Type aeMissionRifles[] = { TOVAK_ITEM_SPRINGFIELD };
    constexpr Tovak_Item_Type aeMatchRifles[] = { TOVAK_ITEM_MAUSER_SCOPE, TOVAK_ITEM_NAGAN_SCOPE };
    // The arrays differ in length and therefore in type. With the span named for one, the other
    // converts to it, and a single loop serves both.
    for ( const Tovak_Item_Type eRifle : bNetworked ? std::span<const Tovak_Item_Type>( aeMatchRifles ) : aeMissionRifles )
    {
        // The index isn't compared with NO_RIFLE here, so a rifle put into the lists above must
        // have its entry in RIFLES.
        const Tovak_HUD_RifleFiles& xFiles = Tovak_HUD_Sheets::RIFLES[Tovak_HUD_Sheets::GetRifleIndex( eRifle )];
        Hud_AddTexture( Hud_GetScopeFile( xFiles ), &bAnyNew );
        Hud_AddTexture( xFiles.m_szBlurMask, &bAnyNew );
    }

    // If every name was known already, as can happen with the second HUD of a split screen, the
    // load is skipped unless the HUD option is forced.
    if ( bAnyNew || Tovak_Platform_HUD::IsHUDOptionForced() )
    {
        Mireo_TextureManagement::LoadTextures();
        Mireo_Os::ReturnFreeMemory(); // the last large things that a game loads, and three times as large on their way in
    }
}

// Also leaves the index in the context, where the heart monitor reads it to find out whether it
// lies on the rifle's picture. NO_RIFLE is noted as well, so a rifle that was put away is
// forgotten. Without a player the old note stays. The result is null in both cases.
const Tovak_HUD_RifleFiles* Hud_NoteRifle( Tovak_HUD_Context& xContext )
{
    if ( !xContext.m_pxPlayer )
        return nullptr;
    xContext.m_iRifle = Tovak_HUD_Sheets::GetRifleIndex( xContext.m_pxPlayer->GetScopedRifleType() );
    return xContext.m_iRifle != Tovak_HUD_Sheets::NO_RIFLE ? &Tovak_HUD_Sheets::RIFLES[xContext.m_iRifle] : nullptr;
}

// Makes a child of type T and fills it from its row; further arguments go to the constructor of T.
// Callers keep pointers to what is returned, as in m_pxExclusiveWith or the hands of the clock, so
// an item must not move in memory while others are added.
template <class T, class... Args> T& Hud_Add( Tovak_HUD_Item& xParent, const Tovak_HUD_Row& xRow, Args&&... axArguments )
{
    T& xItem = xParent.AddChild<T>( std::forward<Args>( axArguments )... );
    xItem.m_xRelative = xRow.m_xRelative;
    xItem.m_uModes = xRow.m_uModes;
    xItem.m_bRescale = xRow.m_uFlags & Tovak_HUD_Row::RESCALED;
    xItem.m_bAboveParent = xRow.m_uFlags & Tovak_HUD_Row::ABOVE_PARENT;
    xItem.m_iTexture = xParent.GetContext().m_aiSheets[xRow.m_eSheet];
    xItem.m_xRegion = xRow.m_xRegion;
    xItem.SetAlpha( xRow.m_ucAlpha );
    return xItem;
}

// Works on a copy of the row, so the layout itself stays as it is. Only the height on the screen
// changes; x and size are the same in all games.
Tovak_HUD_Row Hud_InCoopAt( Tovak_HUD_Row xRow, float fY )
{
    if ( Tovak_Game_Mode::IsGameCoop() )
        xRow.m_xRelative.y = fY;
    return xRow;
}

// Wind direction and strength share one cell and hang from the scope, while the binoculars stand
// beside it under the root.
void Hud_AddOptics( Tovak_HUD_Item& xRoot )
{
    auto& xScope = Hud_Add<Tovak_HUD_RifleScope>( xRoot, Rows::SCOPE );
    Hud_Add<Tovak_HUD_WindDirection>( xScope, Rows::WIND_CELL );
    Hud_Add<Tovak_HUD_WindStrength>( xScope, Rows::WIND_CELL );
    Hud_Add<Tovak_HUD_BinocularOverlay>( xRoot, Rows::BINOCULARS );
}

void Hud_AddCompass( Tovak_HUD_Item& xRoot )
{
    auto& xDisc = Hud_Add<Tovak_HUD_Item>( xRoot, Rows::COMPASS_DISC );
    Hud_Add<Tovak_HUD_CompassRose>( xDisc, Rows::COMPASS_ROSE );

    auto& xClock = Hud_Add<Tovak_HUD_Clock>( xDisc, Rows::CLOCK );
    // The clock turns its hands in its own Update and uses the three pointers without a test, so
    // all of them must be set here.
    xClock.m_pxSeconds = &Hud_Add<Tovak_HUD_RotatedItem>( xClock, Rows::SECONDS_HAND, HUD_HAND_PIVOT );
    xClock.m_pxMinutes = &Hud_Add<Tovak_HUD_RotatedItem>( xClock, Rows::MINUTES_HAND, HUD_HAND_PIVOT );
    xClock.m_pxHours = &Hud_Add<Tovak_HUD_RotatedItem>( xClock, Rows::HOURS_HAND, HUD_HAND_PIVOT );

    Hud_Add<Tovak_HUD_HealthBar>( xDisc, Rows::HEALTH_BAR );
    // The last argument tells the two items of a pair apart: false for hits and the first pointer,
    // true for near misses and the second.
    Hud_Add<Tovak_HUD_DirectionMarkers>( xDisc, Rows::HITS, false );
    Hud_Add<Tovak_HUD_DirectionMarkers>( xDisc, Rows::NEAR_MISSES, true );
    Hud_Add<Tovak_HUD_ObjectivePointer>( xDisc, Rows::FIRST_POINTER, false );
    Hud_Add<Tovak_HUD_ObjectivePointer>( xDisc, Rows::SECOND_POINTER, true );
}

void Hud_AddHeartMonitor( Tovak_HUD_Item& xRoot )
{
    auto& xPanel = Hud_Add<Tovak_HUD_HeartRatePanel>( xRoot, Rows::HEART_PANEL );
    if ( Tovak_Game_Mode::IsGameNetworked() )
        Hud_Add<Tovak_HUD_TeamBadge>( xPanel, Rows::TEAM_BADGE );
    // The graph has to exist before the pen, which takes its angle from the newest value of the
    // graph.
    const auto& xGraph = Hud_Add<Tovak_HUD_HeartRateGraph>( xPanel, Rows::HEART_GRAPH );
    Hud_Add<Tovak_HUD_HeartRatePen>( xPanel, Rows::HEART_PEN, xGraph );
    Hud_Add<Tovak_HUD_BreathIndicator>( xPanel, Rows::BREATH );
}

// Split screen changes only the row of the dial. Hand and minutes hang from it and use the same
// rows in both cases.
void Hud_AddBombTimer( Tovak_HUD_Item& xRoot )
{
    auto& xDial = Hud_Add<Tovak_HUD_BombTimer>( xRoot, Tovak_Game_Mode::GetNumberOfLocalPlayers() == 1 ? Rows::BOMB_DIAL
                                                                                                       : Rows::SPLIT_BOMB_DIAL );
    xDial.m_pxHand = &Hud_Add<Tovak_HUD_RotatedItem>( xDial, Rows::BOMB_HAND, HUD_HAND_PIVOT );
    xDial.m_pxMinutes = &Hud_Add<Tovak_HUD_TextItem>( xDial, Rows::BOMB_MINUTES, Tovak_HUD_TextItem::ALIGN_RIGHT );
}

void Hud_AddCrosshair( Tovak_HUD_Item& xRoot )
{
    using Sheets = Tovak_HUD_Sheets;
    auto& xCrosshair = Hud_Add<Tovak_HUD_Crosshair>( xRoot, Rows::CROSSHAIR );
    // Overrules the flag that Hud_Add has just taken from the row: in a networked game the
    // crosshair isn't rescaled.
    xCrosshair.m_bRescale = !Tovak_Game_Mode::IsGameNetworked();
    // The order must be that of CROSSHAIR_PARTS, because the crosshair finds its children by
    // index. They start with an empty rectangle; it gives them their places when it is drawn.
    for ( const Tovak_HUD_Rect& xRegion : { Sheets::CROSSHAIR_DOT, Sheets::CROSSHAIR_TOP, Sheets::CROSSHAIR_BOTTOM,
                                            Sheets::CROSSHAIR_LEFT, Sheets::CROSSHAIR_RIGHT } )
        Hud_Add<Tovak_HUD_PixelAlignedItem>( xCrosshair, { {}, Rows::THIRD, Rows::ABOVE, Rows::PANELS, xRegion } );
}

// The item menu takes the weapon's place.
void Hud_AddHands( Tovak_HUD_Item& xRoot )
{
    using Icon = Tovak_HUD_InventoryIcon;
    // Comes first because the weapon's items below need its address. Only this icon has a height
    // for cooperative games; the next and the previous one are its children and go along with it.
    auto& xChosen = Hud_Add<Icon>( xRoot, Hud_InCoopAt( Rows::CHOSEN_ITEM, Rows::COOP_CHOSEN_ITEM_Y ), Icon::CURRENT );
    Hud_Add<Icon>( xChosen, Rows::NEXT_ITEM, Icon::NEXT );
    Hud_Add<Icon>( xChosen, Rows::PREVIOUS_ITEM, Icon::PREVIOUS );
    Hud_Add<Tovak_HUD_ItemNameText>( xRoot, Hud_InCoopAt( Rows::ITEM_NAME, Rows::COOP_ITEM_NAME_Y ) );

    Hud_Add<Tovak_HUD_WeaponIcon>( xRoot, Hud_InCoopAt( Rows::WEAPON, Rows::COOP_WEAPON_Y ) ).m_pxExclusiveWith = &xChosen;
    Hud_Add<Tovak_HUD_ZoomText>( xRoot, Hud_InCoopAt( Rows::WEAPON_NAME, Rows::COOP_WEAPON_NAME_Y ) ).m_pxExclusiveWith =
        &xChosen;
    Hud_Add<Tovak_HUD_AmmoText>( xRoot, Hud_InCoopAt( Rows::AMMO_TEXT, Rows::COOP_AMMO_TEXT_Y ) ).m_pxExclusiveWith = &xChosen;

    // Magazine and rounds have no link of their own to the chosen item; they hang from the panel,
    // which has one. Both use the same row and so lie on top of each other.
    auto& xPanel = Hud_Add<Tovak_HUD_RifleAmmoPanel>( xRoot, Rows::AMMO_PANEL );
    xPanel.m_pxExclusiveWith = &xChosen;
    Hud_Add<Tovak_HUD_RifleMagazine>( xPanel, Rows::MAGAZINE );
    Hud_Add<Tovak_HUD_RifleRounds>( xPanel, Rows::MAGAZINE );
}

// The first three have a height of their own in cooperative games, the other three don't.
void Hud_AddStatus( Tovak_HUD_Item& xRoot )
{
    Hud_Add<Tovak_HUD_PickupList>( xRoot, Hud_InCoopAt( Rows::PICKUPS, Rows::COOP_PICKUPS_Y ) );
    Hud_Add<Tovak_HUD_StanceIcon>( xRoot, Hud_InCoopAt( Rows::STANCE, Rows::COOP_STANCE_Y ) );
    Hud_Add<Tovak_HUD_LevelMeter>( xRoot, Hud_InCoopAt( Rows::CONCEALMENT, Rows::COOP_CONCEALMENT_Y ) );
    Hud_Add<Tovak_HUD_ActionIcon>( xRoot, Rows::CAMERA_DISTANCE );
    Hud_Add<Tovak_HUD_StateIcon>( xRoot, Rows::ORDER );
    Hud_Add<Tovak_HUD_BlinkIcon>( xRoot, Rows::LEVELS_ICON );
}

// For networked games only. The two score texts are of one class and differ just by their rows.
void Hud_AddMatchItems( Tovak_HUD_Item& xRoot )
{
    Hud_Add<Tovak_HUD_ScoreText>( xRoot, Rows::SCORE );
    Hud_Add<Tovak_HUD_ScoreText>( xRoot, Rows::SCORE_BY_STANCE );

    auto& xGroup = Hud_Add<Tovak_HUD_MultiplayerGroup>( xRoot, Rows::MATCH_GROUP );
    Hud_Add<Tovak_HUD_NameTagGroup>( xGroup, Rows::MATCH_NAME_TAGS ).AddTags( TOVAK_MAX_CLIENTS );
    Hud_Add<Tovak_HUD_ConnectionWarning>( xGroup, Rows::BAD_CONNECTION );
    Hud_Add<Tovak_HUD_OverheadMap>( xGroup, Rows::MAP );
    // The count is made before the icon, whose constructor is given it.
    const auto& xCount = Hud_Add<Tovak_HUD_LivesCount>( xGroup, Rows::LIVES_COUNT );
    Hud_Add<Tovak_HUD_LivesIcon>( xGroup, Rows::LIVES_ICON, xCount );
}
}

// Of the root's children those below it are drawn first, then those above it, each in the order in which they are added.
std::unique_ptr<Tovak_HUD_Item> Tovak_HUD::Create( Tovak_PlayerEntity& xPlayer )
{
    auto pxRoot = std::make_unique<Tovak_HUD_Item>();
    pxRoot->SetPlayer( &xPlayer );
    // The root has no row in the layout, so what Hud_Add would take from one is set by hand.
    pxRoot->m_uModes = TOVAK_HUD_ALWAYS;
    pxRoot->m_bRescale = true;
    Hud_LoadSheets( pxRoot->GetContext() );

    Hud_AddOptics( *pxRoot );
    Hud_AddCompass( *pxRoot );
    Hud_AddHeartMonitor( *pxRoot );
    Hud_AddBombTimer( *pxRoot );
    Hud_AddCrosshair( *pxRoot );
    Hud_AddHands( *pxRoot );
    Hud_AddStatus( *pxRoot );
    Hud_Add<Tovak_HUD_ThrowArc>( *pxRoot, Rows::THROW_ARC, xPlayer.GetCameraIndex() );
    if ( Tovak_Game_Mode::IsGameNetworked() )
        Hud_AddMatchItems( *pxRoot );
    else
        Hud_Add<Tovak_HUD_NameTagGroup>( *pxRoot, Rows::NAME_TAGS ).AddTags( 1 );
    return pxRoot;
}

// A rifle that was registered in advance leaves the flag as it is. For any other the flag is set,
// and the caller has to load the texture before it can be drawn.
int Tovak_HUD::GetRifleTexture( Tovak_HUD_Item& xItem, bool* pbNewTexture )
{
    const Tovak_HUD_RifleFiles* const pxFiles = Hud_NoteRifle( xItem.GetContext() );
    return pxFiles ? Hud_AddTexture( Hud_GetScopeFile( *pxFiles ), pbNewTexture ) : MIREO_TEXTURE_NONE;
}

// The rifle is noted in split screen too, but the answer there is MIREO_TEXTURE_NONE, as without a
// rifle.
int Tovak_HUD::GetRifleMaskTexture( Tovak_HUD_Item& xItem, bool* pbNewTexture )
{
    const Tovak_HUD_RifleFiles* const pxFiles = Hud_NoteRifle( xItem.GetContext() );
    const bool bBlurred = pxFiles && Tovak_Game_Mode::GetNumberOfLocalPlayers() == 1;
    return bBlurred ? Hud_AddTexture( pxFiles->m_szBlurMask, pbNewTexture ) : MIREO_TEXTURE_NONE;
}
