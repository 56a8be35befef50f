// The people of the running mission. Places are the world's: +y is down.

#include "Driver/Driver.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Tovak_Animation_Table.h"
#include "Core/Mireo_HashID.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"
#include "Entity/Mireo_Entity_System.h"
#include "Network/Mireo_Network.h"
#include "Support/Test_Guide.h"

#include <map>

namespace
{
using Human = Tovak_ServerEntity_Human;

// Makes, prints and directs the humans of the running mission. The words name a human by GUID, and
// TakeHuman turns that into the server entity or throws, so they go on with one that exists. They
// mostly set a request or a value on the server half; PrintHuman then shows that half beside the
// client half, which tells what was asked from what is played. Arguments are taken from the script
// in order, so the helpers that read them must be called in that order too.
Human& TakeHuman( Driver_Arguments& xArguments )
{
    const int iGuid = xArguments.Int();
    if ( Human* const pxHuman = Human::FindByGuid( iGuid ) )
        return *pxHuman;
    throw Driver_Failure( "nobody has the GUID " + std::to_string( iGuid ) );
}

// A direction of length 1 in the plane: 0 degrees gives +z, 90 gives +x. Without a further
// argument it is 0 degrees, so optional arguments after the heading can be given only together
// with it.
Mireo_Vector_3 TakeHeading( Driver_Arguments& xArguments )
{
    const float fHeading = xArguments.HasMore() ? Mireo_Maths::DegToRad( xArguments.Float() ) : 0.0f;
    return { std::sin( fHeading ), 0.0f, std::cos( fHeading ) };
}

// The range is tested before the table is used; the table needs a name for every posture below the
// limit.
const char* GetPostureName( int ePosture )
{
    constexpr const char* aszNAMES[] = { "standing", "crouched", "prone" };
    return ePosture >= 0 && ePosture < TOVAK_NUM_HUMAN_POSTURES ? aszNAMES[ePosture] : "no posture";
}

// Numbers that are no human motion, such as the one for no request, give "none" and never reach
// the table.
const char* GetMotionName( int eAnim )
{
    return Tovak_Animation_Table::IsHumanAnim( eAnim ) ? Tovak_Animation_Table::GetAnimName( eAnim ) : "none";
}

// One of dead, wounded or alive, in that order of precedence, then a word for each further state
// that holds. Several can stand together, as in "alive awake led".
std::string DescribeState( const Human& xHuman )
{
    std::string xText = xHuman.IsDestroyed() ? "dead" : xHuman.IsWounded() ? "wounded" : "alive";
    if ( xHuman.IsInactive() )
        xText += " inactive";
    if ( xHuman.IsNonSolid() )
        xText += " unsolid";
    // The AI flag is looked at only for an NPC.
    if ( xHuman.IsNPC() && xHuman.m_abAIFlag[TOVAK_AIFLAG_AWAKE] )
        xText += " awake";
    if ( xHuman.IsLocked() )
        xText += " led";
    if ( xHuman.IsCarried() )
        xText += " carried by " + std::to_string( xHuman.m_uCarriedByGuid );
    if ( xHuman.m_uCarriedCorpseGuid != MIREO_GUID_UNREGISTERED )
        xText += " carrying " + std::to_string( xHuman.m_uCarriedCorpseGuid );
    return xText;
}

void PrintHuman( const Human& xHuman )
{
    // Three fields can ask for a motion. The one for dying goes before that of a puppet, and that
    // before the ordinary request; only the first that is set is printed.
    const int eAsked = xHuman.m_eDeathAnimToPlay != TOVAK_ANIM_NULL ? xHuman.m_eDeathAnimToPlay
                       : xHuman.m_ePuppetAnim != TOVAK_ANIM_NULL    ? xHuman.m_ePuppetAnim
                                                                    : xHuman.m_eRequestedAnim;
    Driver::Print( "%s %u at %s, %s, box %d, health %.0f, %s, item %d, asks %s", xHuman.IsPlayer() ? "player" : "soldier",
                   xHuman.GetGuid(), Driver::ToText( xHuman.GetPosition(), 1 ).c_str(), GetPostureName( xHuman.GetPosture() ),
                   xHuman.GetExtentsIndex(), xHuman.GetHealth(), DescribeState( xHuman ).c_str(), xHuman.GetEquippedItemType(),
                   GetMotionName( eAsked ) );

    // The client half may not exist, and then the second line is left out.
    if ( const Tovak_ClientEntity_Human* const pxClient = xHuman.GetClientHuman() )
    {
        // Without a body object he counts as shown. With one, an alpha under one half counts as
        // unseen.
        const bool bUnseen = pxClient->GetBody() && pxClient->GetBody()->m_fAlpha < 0.5f;
        Driver::Print( "  %s %u at %s, %s, health %.0f, item %d, flags %08X, plays %s%s%s", bUnseen ? "unseen" : "shown",
                       xHuman.GetGuid(), Driver::ToText( pxClient->GetPosition(), 1 ).c_str(),
                       GetPostureName( pxClient->GetPosture() ), pxClient->GetHealth(), pxClient->GetEquippedWeapon(),
                       pxClient->GetAnimFlags(), GetMotionName( pxClient->GetPrimaryAnim() ),
                       pxClient->IsPrimaryAnimFinished() ? " to its end" : "", pxClient->IsRagdoll() ? ", ragdoll" : "" );
    }
}
}

DRIVER_WORD( "soldier", "GUID X Y Z [DEGREES [ITEM]]", "makes a soldier there; he looks along +z, turned so far towards +x" )
{
    const uint32_t uGuid = xArguments.Int();
    // All three are tested before anything is made, so a refusal changes nothing.
    if ( !Mireo_Network::IsServer() || uGuid < MIREO_GUID_TOOLSCREATEDENTITY_START || Mireo_Entity_System::FindEntity( uGuid ) )
        throw Driver_Failure( "he needs a running mission and a free GUID from 100000 on; saves keep up to 108191" );

    Mireo_Entity_System::RaiseGuidCounters( uGuid );
    // No pointer is kept; later words find him by his GUID.
    Tovak_ServerEntity_BadGuy& xSoldier = *new Tovak_ServerEntity_BadGuy( uGuid );
    xSoldier.m_bBulletCamAllowed = true;
    const Mireo_Vector_3 xFeet = xArguments.Vector();
    // Since +y is down, the subtraction puts him 2 cm above the given place.
    xSoldier.Place( xFeet - Mireo_Vector_3{ 0.0f, 0.02f, 0.0f }, TakeHeading( xArguments ) );
    // The heading has been taken by now, so what is left is the item.
    if ( xArguments.HasMore() )
        xSoldier.Equip( Tovak_Item_Type{ xArguments.Int() } );

    // Through his own record, as a level's soldier comes: reading it gives him his kit.
    std::vector<uint8_t> aucRecord;
    // Place and item are set before this, so the record has them when it is read back. The reader
    // is made only after the writing is done, because the buffer grows meanwhile.
    Mireo_RecordCursor xWriter = Mireo_RecordCursor::Writer( aucRecord );
    xSoldier.WriteChunk( xWriter );
    Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucRecord );
    xSoldier.ReadChunk( xReader );
}

DRIVER_WORD( "dull", "GUID", "he sees and hears nothing any more" )
{
    Human& xHuman = TakeHuman( xArguments );
    xHuman.m_iViewRange = xHuman.m_iHearingRange = -1; // at 0 he would only be asleep
}

DRIVER_WORD( "print people", "[GUID]", "both halves of that human, or of all" )
{
    if ( xArguments.HasMore() )
        return PrintHuman( TakeHuman( xArguments ) );

    // Sorted by GUID, so the printed order doesn't depend on that of the list.
    std::map<uint32_t, const Human*> xByGuid;
    Human::s_xHumanList.ForEach( [&]( const Human& xHuman ) { xByGuid[xHuman.GetGuid()] = &xHuman; } );
    Driver::Print( "people: %d server, %d client", Human::s_xHumanList.GetCount(),
                   Tovak_ClientEntity_Human::s_xHumanList.GetCount() );
    for ( const auto& [uGuid, pxHuman] : xByGuid )
        PrintHuman( *pxHuman );
}

DRIVER_WORD( "stance", "GUID N", "asks him to stand (0), crouch (1) or lie (2), if there is room, and to keep that posture" )
{
    Human& xHuman = TakeHuman( xArguments );
    xHuman.SetPosture( xArguments.Int(), true );
    // Reads back the posture that he really has: if there was no room to stand up, he keeps the
    // one he was in, not the one asked for.
    xHuman.m_iAITuneD = xHuman.GetPosture();
}

// An unknown name and "none" both come out as TOVAK_ANIM_NULL, so the text decides which of them
// it was: "none" is let through to clear a request, and a misspelt name throws.
static int TakeAnim( Driver_Arguments& xArguments, const Human& xHuman )
{
    const std::string xName = xArguments.Word();
    const int eAnim = xHuman.ConvertHashToAnim( Mireo_CalculateHashID( xName.c_str() ) );
    if ( eAnim == TOVAK_ANIM_NULL && xName != "none" )
        throw Driver_Failure( "no motion is called " + xName );
    return eAnim;
}

DRIVER_WORD( "anim", "GUID NAME", "asks his body for that motion of the table; `none` ends the request" )
{
    Human& xHuman = TakeHuman( xArguments );
    xHuman.m_eRequestedAnim = TakeAnim( xArguments, xHuman );
}

DRIVER_WORD( "fall", "GUID NAME", "right after he was killed: he falls with that motion, not with one that chance chooses" )
{
    Human& xHuman = TakeHuman( xArguments );
    xHuman.m_eDeathAnimToPlay = TakeAnim( xArguments, xHuman );
}

DRIVER_WORD( "drive", "GUID [DX DZ]", "leads him at so many metres a second without turning him; without a speed, lets him go" )
{
    Human& xHuman = TakeHuman( xArguments );
    // Null if nothing leads him, and also if what leads him is not a Test_Guide.
    Test_Guide* pxGuide = dynamic_cast<Test_Guide*>( Mireo_Entity_System::FindEntity( xHuman.m_uLockingGuid ) );
    if ( !xArguments.HasMore() )
    {
        // Only a guide from this word is removed; with no such guide the call does nothing.
        if ( pxGuide )
            pxGuide->MarkForDeletion();
        return;
    }

    // A guide that already leads him is kept, and only its speed changes.
    if ( !pxGuide )
    {
        pxGuide = new Test_Guide;
        // The permission to control his position is given before he is attached.
        pxGuide->Give( { .m_uFlags = TOVAK_PUPPET_ALLOW_POSITION_CONTROL } );
        // He is locked although no Test_Guide was found, so another director has him. He isn't
        // asked to attach then.
        if ( xHuman.IsLocked() || !xHuman.RequestAttachToDirector( pxGuide->GetGuid(), 0 ) )
            throw Driver_Failure( "somebody else leads him" );
    }
    // Braces keep the order, so DX is read before DZ.
    pxGuide->m_xDrive = Mireo_Vector_3{ xArguments.Float(), 0.0f, xArguments.Float() };
}

DRIVER_WORD( "carry", "GUID [BODY]", "he goes to that body and lifts it; without one, he puts his load down" )
{
    Human& xHuman = TakeHuman( xArguments );
    // The body itself is the director he attaches to. To put it down, he detaches from whatever he
    // is locked to at present.
    const bool bAccepted = xArguments.HasMore() ? xHuman.RequestAttachToDirector( TakeHuman( xArguments ).GetGuid(), 0 )
                                                : xHuman.RequestDetachFromDirector( xHuman.m_uLockingGuid, 0 );
    if ( !bAccepted )
        throw Driver_Failure( "the director of the body has refused" );
}

DRIVER_WORD( "put", "GUID X Y Z [DEGREES]", "puts a human there at once" )
{
    Human& xHuman = TakeHuman( xArguments );
    const Mireo_Vector_3 xFeet = xArguments.Vector();
    // The same 2 cm of height as for a new soldier.
    xHuman.SetPositionAndDirection( xFeet - Mireo_Vector_3{ 0.0f, 0.02f, 0.0f }, TakeHeading( xArguments ) );
}

DRIVER_WORD( "weaken", "GUID HEALTH", "takes that much health from a human, without a hit" )
{
    Human& xHuman = TakeHuman( xArguments );
    xHuman.ApplyDamage( xArguments.Float() );
}

DRIVER_WORD( "remove", "GUID", "destroys both halves of an entity" )
{
    // Looks among all entities, not only humans, so TakeHuman would be too narrow here.
    Mireo_ServerEntity* const pxEntity = Mireo_Entity_System::FindEntity( xArguments.Int() );
    if ( !pxEntity )
        throw Driver_Failure( "there is no such entity" );
    pxEntity->Destroy();
}
