/*
 * Keeps the model at each of a soldier's attachment points, his eye colours and his gore bits, and
 * sends them to his client. The kit comes from his record or from lots; after that the frame
 * update lays over it what his weapon system says he has. The setters compare old with new and
 * raise m_bChanged, which stays up until Send clears it, so a change goes out with the next update
 * that isn't initialising.
 */
#include "Weapons/Tovak_Attachment_Server.h"

#include "Animation/Tovak_Animation.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_Human.h"
#include "Entity/Tovak_Message_Attachment.h"
#include "Entity/Tovak_Message_Human.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Weapons/Tovak_Attachment_Kit.h"
#include "Weapons/Tovak_Weapon_System.h"

namespace
{
constexpr uint16_t ATTACHMENT_VERSION_WITH_EYES = 1;
constexpr uint16_t ATTACHMENT_VERSION_CURRENT = 2; // with the random flags of pack and pouches
constexpr float ATTACHMENT_RESEND_TIME = 1.0f;     // seconds

// Where things lie in the record's packed word.
constexpr int s_aiRandomFlagBits[Tovak_Attachment_Server::NUM_RANDOM_POINTS] = { 0, 20, 21, 22 };
constexpr int s_aiEyeColourShifts[Tovak_Attachment::NUM_EYES] = { 1, 5 };
constexpr uint32_t ATTACHMENT_EYE_MASK = 0xF;
// The eye colours take four bits each, 1 to 4 and 5 to 8. Gore runs from bit 9 to the flag at 20,
// which leaves room for 11 points before the two would overlap.
constexpr int ATTACHMENT_GORE_SHIFT = 9;
constexpr uint32_t ATTACHMENT_GORE_MASK = ( 1u << TOVAK_NUM_GORE_POINTS ) - 1;
}

// ---- Life ----

void Tovak_Attachment_Server::Fields( Mireo_RecordCursor& xRecord )
{
    // These locals hold what is to be written; reading puts the record's values in their place.
    uint16_t usVersion = ATTACHMENT_VERSION_CURRENT;
    uint16_t usNumberOfPoints = TOVAK_NUM_ATTACH_POINTS;
    uint32_t uBits = PackBits();
    xRecord.Field( usVersion, usNumberOfPoints, uBits );
    MIREO_ASSERT( usVersion <= ATTACHMENT_VERSION_CURRENT, "Error: Wrong version" );
    MIREO_ASSERT( usNumberOfPoints <= TOVAK_NUM_ATTACH_POINTS, "Info: Chunk contains too many attachment points" );

    // A record with fewer points fills the first models and leaves the rest alone; one with more
    // has its surplus words skipped, so that the cursor ends behind them. In writing nothing is
    // skipped.
    const size_t uKept = std::min<size_t>( usNumberOfPoints, TOVAK_NUM_ATTACH_POINTS );
    xRecord.Array( std::span( m_auModels ).first( uKept ) );
    xRecord.Skip( ( usNumberOfPoints - uKept ) * sizeof( uint32_t ) );

    if ( xRecord.IsReading() )
    {
        UnpackBits( uBits, usVersion );
        m_bChanged = true;
    }
}

uint32_t Tovak_Attachment_Server::PackBits() const
{
    uint32_t uBits = uint32_t{ m_usGoreBits } << ATTACHMENT_GORE_SHIFT;
    for ( int iEye = 0; iEye < NUM_EYES; ++iEye )
        uBits |= m_aiEyeColours[iEye] << s_aiEyeColourShifts[iEye];
    for ( int iPoint = 0; iPoint < NUM_RANDOM_POINTS; ++iPoint )
        uBits |= m_abRandom[iPoint] << s_aiRandomFlagBits[iPoint];
    return uBits;
}

void Tovak_Attachment_Server::UnpackBits( uint32_t uBits, uint16_t usVersion )
{
    m_usGoreBits = uBits >> ATTACHMENT_GORE_SHIFT & ATTACHMENT_GORE_MASK;
    // Before version 2 the word is read for the head's flag alone, so pack and pouches keep the
    // flags they had, which are true in a new object.
    for ( int iPoint = 0; iPoint < ( usVersion >= ATTACHMENT_VERSION_CURRENT ? NUM_RANDOM_POINTS : 1 ); ++iPoint )
        m_abRandom[iPoint] = uBits >> s_aiRandomFlagBits[iPoint] & 1;
    if ( usVersion < ATTACHMENT_VERSION_WITH_EYES )
        return;

    for ( int iEye = 0; iEye < NUM_EYES; ++iEye )
        SetEyeColour( iEye, uBits >> s_aiEyeColourShifts[iEye] & ATTACHMENT_EYE_MASK );
    // Two different colours are allowed only where one of them is NO_EYE; otherwise the second eye
    // takes the first one's colour.
    const auto [iFirst, iSecond] = m_aiEyeColours;
    if ( !MIREO_VERIFY( iFirst == iSecond || iFirst == NO_EYE || iSecond == NO_EYE, "Eye colours differ!" ) )
        m_aiEyeColours[1] = iFirst;
}

void Tovak_Attachment_Server::RandomiseAttachments( bool bApply )
{
    Tovak_ServerEntity_Human* const pxHuman = Tovak_ServerEntity_Human::FindByGuid( m_uOwner );
    if ( !MIREO_VERIFY( pxHuman, "Null server human" ) )
        return;

    const auto DrawLots = [&]( Tovak_Attach_Point ePoint ) {
        if ( bApply && m_abRandom[ePoint] )
            SetPoint( ePoint, Tovak_Attachment_Kit::Draw( ePoint, pxHuman->m_eTeam, pxHuman->m_eCharacterType,
                                                          pxHuman->m_iCharacterVariant ) );
    };

    // The head comes before the helmets, and both before the update below, because ShowHelmet
    // bares a head whose owner has no helmet available. The inventory drops helmets when it reads
    // its record, so their number is set here from the model: none or one.
    DrawLots( TOVAK_POINT_HEAD );
    if ( Tovak_Weapon_System* const pxWeapons = pxHuman->GetWeaponSystem() )
    {
        pxWeapons->RemoveItems( TOVAK_ITEM_HELMET, pxWeapons->GetNumber( TOVAK_ITEM_HELMET ), TOVAK_ITEM_ACTION_REMOVE );
        if ( m_auModels[TOVAK_POINT_HEAD] != 0 )
            pxWeapons->AddItems( TOVAK_ITEM_HELMET, 1 );
    }
    DrawLots( TOVAK_POINT_PACK );

    UpdateWeaponAttachments( *pxHuman, true );
    // The update has already put the grenades that he carries at their points, so lots are drawn
    // only where the first item's model isn't showing.
    for ( const Tovak_Attach_Point ePoint : { TOVAK_POINT_STICK_GRENADES, TOVAK_POINT_PINEAPPLES } )
    {
        if ( m_auModels[ePoint] != GetItemAttachModel( GetItemsOfPoint( ePoint ).front() ) )
            DrawLots( ePoint );
    }
}

// ---- Frame ----

void Tovak_Attachment_Server::UpdateWeaponAttachments( Tovak_ServerEntity_Human& xHuman, bool bInitialising, bool bNoTimer )
{
    if ( const Tovak_Weapon_System* const pxWeapons = xHuman.GetWeaponSystem() )
    {
        ShowWeapons( *pxWeapons );
        ShowHelmet( *pxWeapons );
    }
    if ( bInitialising )
        return;

    if ( !bNoTimer )
    {
        // When the time runs out, the flag is raised as if something had changed. Send winds the
        // timer up again whichever the reason was.
        m_fResendTimer -= Mireo_Timers::GetGameFrameTime();
        m_bChanged |= m_fResendTimer < 0.0f;
    }
    if ( m_bChanged )
        Send( xHuman );
}

void Tovak_Attachment_Server::ShowWeapons( const Tovak_Weapon_System& xWeapons )
{
    for ( int iPoint = TOVAK_POINT_STICK_GRENADES; iPoint < TOVAK_NUM_ATTACH_POINTS; ++iPoint )
    {
        const std::span<const Tovak_Item_Type> aeItems = GetItemsOfPoint( Tovak_Attach_Point{ iPoint } );
        const auto xWorn =
            std::ranges::find_if( aeItems, [&]( auto eType ) { return xWeapons.GetNumberAvailable( eType ) > 0; } );
        // Points below NUM_RANDOM_POINTS may hold a pouch drawn by lot, which must not vanish for
        // want of grenades: they are cleared only of the first item's model. The points beyond go
        // empty as soon as none of their items is available.
        const bool bMayShowPouch = iPoint < NUM_RANDOM_POINTS;
        if ( xWorn != aeItems.end() )
            SetPoint( iPoint, GetItemAttachModel( *xWorn ) );
        else if ( !bMayShowPouch || m_auModels[iPoint] == GetItemAttachModel( aeItems.front() ) )
            SetPoint( iPoint, 0 );
    }
}

void Tovak_Attachment_Server::ShowHelmet( const Tovak_Weapon_System& xWeapons )
{
    if ( xWeapons.GetNumberAvailable( TOVAK_ITEM_HELMET ) == 0 )
    {
        SetPoint( TOVAK_POINT_HEAD, 0 );
    }
    else if ( m_auModels[TOVAK_POINT_HEAD] == 0 )
    {
        // A player can come by a helmet while his head is bare, and then gets this one model. A
        // model already on the head stays.
        MIREO_ASSERT( xWeapons.IsPlayer(), "Mismatched helmets" );
        SetPoint( TOVAK_POINT_HEAD, Tovak_Animation::GetAttachableHash( TOVAK_ATTACHMENT_RHELM1 ) );
    }
}

void Tovak_Attachment_Server::Send( const Tovak_ServerEntity_Human& xHuman )
{
    m_fResendTimer = ATTACHMENT_RESEND_TIME;
    m_bChanged = false;

    Tovak_Message_Attachment xUpdate = { .m_usGoreBits = m_usGoreBits };
    std::ranges::copy( m_auModels, xUpdate.m_auModels );
    std::ranges::copy( m_aiEyeColours, xUpdate.m_aucEyeColours );
    xUpdate.m_ucHeldItem = static_cast<uint8_t>( Tovak_Message_Human::PackStateFlags( xUpdate.m_uHumanFlags, xHuman ) );
    xHuman.SendMessage( Mireo_Network::CreateMessage( TOVAK_MSG_ATTACHMENT_CLIENTUPDATE, xUpdate ), MIREO_DEST_CLIENT_ENTITY );
}

// ---- Events ----

void Tovak_Attachment_Server::SetPoint( int iPoint, uint32_t uModel )
{
    // The lookup of the name doubles as the range check.
    if ( GetAttachPointName( iPoint ) )
        m_bChanged |= std::exchange( m_auModels[iPoint], uModel ) != uModel;
}

void Tovak_Attachment_Server::SetEyeColour( int iEye, int iColour )
{
    if ( !MIREO_VERIFY( iColour >= 0 && iColour <= NO_EYE, "Invalid eye colour" ) )
        iColour = DEFAULT_EYE_COLOUR;
    if ( MIREO_VERIFY( iEye >= 0 && iEye < NUM_EYES, "Bad eye index" ) )
        m_bChanged |= std::exchange( m_aiEyeColours[iEye], iColour ) != iColour;
}

void Tovak_Attachment_Server::SetGorePoint( int iGorePoint )
{
    if ( !MIREO_VERIFY( iGorePoint >= 0 && iGorePoint < TOVAK_NUM_GORE_POINTS, "Invalid gore point passed in" ) )
        return;
    // Only a bit that was still clear counts as a change.
    m_bChanged |= !( m_usGoreBits >> iGorePoint & 1 );
    m_usGoreBits |= 1 << iGorePoint;
}

void Tovak_Attachment_Server::ClearGorePoints()
{
    m_bChanged |= std::exchange( m_usGoreBits, 0 ) != 0;
}
