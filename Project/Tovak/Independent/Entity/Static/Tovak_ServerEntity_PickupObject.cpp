/*
 * Handles items that lie about to be collected or blown up, both those placed in the level and
 * those made at run time. CollectBy, RemoveDogtag and Kill all set m_bTaken, which keeps one item
 * from being used up twice. In a networked game a level's item then goes inactive, and Process
 * counts m_fSecondsLeft down to ComeBack; other items go for good. A run-time pickup uses the same
 * field for its remaining life, counted in its own Process.
 */
#include "Entity/Static/Tovak_ServerEntity_PickupObject.h"

#include "Animation/Tovak_Animation.h"
#include "Core/Mireo_Timers.h"
#include "Damage/Tovak_DamageBlock_Type.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Dynamic/Tovak_ServerEntity_ProjectileObject.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Static/Tovak_Message_PickupObject.h"
#include "Entity/Static/Tovak_ServerEntity_Tripwire.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Entity/Tovak_Extents.h"
#include "Game/Tovak_Game_Mode.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Weapons/Tovak_Attachment.h"
#include "Weapons/Tovak_Weapon_System.h"

namespace
{
constexpr float PICKUP_HEALTH = 100.0f;
// Any negative respawn time means that the item doesn't return; this is the value they are all
// brought to.
constexpr float PICKUP_NEVER = -1.0f;

using Detonation = void ( * )( const Mireo_Vector_3& xPosition, uint32_t uOwnerGuid );

// Null for what doesn't explode.
Detonation GetDetonation( Tovak_Item_Type eItem )
{
    using Projectile = Tovak_ServerEntity_ProjectileObject;
    // IsExplosive asks this table too, so an item added here also becomes solid in SetItemType and
    // ReadChunk.
    switch ( eItem )
    {
    case TOVAK_ITEM_ONESHOT_LAUNCHER: return Projectile::DetonateLauncherRocket;
    case TOVAK_ITEM_STICK_GRENADE: return Projectile::DetonateStickGrenade;
    case TOVAK_ITEM_PINEAPPLE_GRENADE: return Projectile::DetonatePineapple;
    case TOVAK_ITEM_SMOKE_GRENADE: return Projectile::DetonateSmokeGrenade;
    case TOVAK_ITEM_TNT: return Projectile::DetonateTNT;
    case TOVAK_ITEM_BOMB: return Projectile::DetonateTBomb;
    case TOVAK_ITEM_TRIPWIRE_GRENADE: return Tovak_ServerEntity_Tripwire::DetonateGrenade;
    case TOVAK_ITEM_ROCKET: return Projectile::DetonateLauncherRocketReloadable;
    default: return nullptr;
    }
}

// What is never seen in a hand has a model all the same when it lies about.
Tovak_Attachment_Type GetPickupModel( Tovak_Item_Type eItem )
{
    // Items not listed use the model they have in the hand. SetItemType asserts that the result
    // isn't the null attachment.
    switch ( eItem )
    {
    case TOVAK_ITEM_AMMO_PISTOL: return TOVAK_ATTACHMENT_AMMO_PISTOL;
    case TOVAK_ITEM_AMMO_RIFLE: return TOVAK_ATTACHMENT_AMMO_RIFLE;
    case TOVAK_ITEM_AMMO_DRUM: return TOVAK_ATTACHMENT_AMMO_DRUM;
    case TOVAK_ITEM_AMMO_MP40: return TOVAK_ATTACHMENT_AMMO_MP40;
    case TOVAK_ITEM_AMMO_BELT: return TOVAK_ATTACHMENT_AMMO_BELT;
    case TOVAK_ITEM_AMMO_DP28: return TOVAK_ATTACHMENT_AMMO_DP28;
    case TOVAK_ITEM_MEDKIT: return TOVAK_ATTACHMENT_SMALLMEDKIT;
    case TOVAK_ITEM_BANDAGE: return TOVAK_ATTACHMENT_BANDAGE;
    case TOVAK_ITEM_ROCK: return TOVAK_ATTACHMENT_ROCK;
    case TOVAK_ITEM_ROCKET: return TOVAK_ATTACHMENT_SCHRECKROCKET;
    default: return Tovak_Attachment::GetItemAttachmentType( eItem );
    }
}

// One, or of ammunition its rounds.
int GetOfferedAmount( Tovak_Item_Type eItem, int iRounds )
{
    // With a magazine size of 30, 12 loaded rounds offer 12, and 0 rounds offer the full 30. A
    // size of 1 offers 1 whatever the rounds say.
    const int iMagazine = Tovak_Inventory::GetAmmoMagazineSize( eItem );
    return iMagazine > 1 && iRounds > 0 ? iRounds : iMagazine;
}

int GetNumberOfPlayersInGame()
{
    return Tovak_ServerEntity_Player::s_xPlayerList.GetCount();
}
}

// ---- Life ----

Tovak_ServerEntity_PickupObject::Tovak_ServerEntity_PickupObject( uint32_t uGuid, MIREO_DYNAMIC_BLOCK_TYPE eBlock )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_StaticObject( false )
{
    // Listed before the early return below, so that the destructor's removal matches on both
    // paths.
    s_xPickupList.Add( this );
    // Without a block the pickup has no dynamic object from here, which is why later code tests
    // that pointer before using it.
    if ( eBlock == MIREO_DYNAMIC_BLOCK_NONE )
        return;

    Mireo_Dynamics_System::CreateBlock( m_pxDynamicObject, eBlock );
    if ( m_pxDynamicObject )
        m_pxDynamicObject->m_bNoDynamicCollision = true;
    SetExtentsIndex( TOVAK_BOX_PICKUP );
    AddToUpdateList( false );
}

Tovak_ServerEntity_PickupObject::~Tovak_ServerEntity_PickupObject()
{
    s_xPickupList.Remove( this );
}

void Tovak_ServerEntity_PickupObject::SetItemType( Tovak_Item_Type eItem )
{
    const Tovak_Attachment_Type eAttach = GetPickupModel( eItem );
    const uint32_t uSkinID = Tovak_Animation::GetAttachableHash( eAttach );
    const uint32_t uRestAnimID = Tovak_Animation::GetAttachmentRestAnim( eAttach );
    MIREO_ASSERT( eAttach != TOVAK_ATTACHMENT_NULL, "Null attachment" );
    MIREO_ASSERT( uSkinID != MIREO_HASH_ID_UNSET, "Unset skin hash" );
    MIREO_ASSERT( uRestAnimID != MIREO_HASH_ID_UNSET, "Unset rest anim hash" );

    Setup( eItem, MIREO_HASH_ID_UNSET, uSkinID, uRestAnimID, 0, MIREO_HASH_ID_UNSET, 0 );
    // Only what can explode is solid. ReadChunk repeats this for an item whose type comes from a
    // record.
    SetObjectFlag( OBJECT_SOLID, IsExplosive( eItem ) );
}

void Tovak_ServerEntity_PickupObject::Place( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation )
{
    if ( !m_pxDynamicObject )
        return;

    m_pxDynamicObject->SetPosition( xPosition );
    m_pxDynamicObject->SetOrientation( xOrientation );
}

void Tovak_ServerEntity_PickupObject::Fields( Mireo_RecordCursor& xRecord )
{
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    // The order of these calls is the layout of the record. The flags and the timer lead, and the
    // item type is checked as soon as the engine's pickup part is through.
    Tovak_FlagWord( xRecord, { &m_bTaken, &m_bEmptied, &m_bFollowsSettings } );
    xRecord.Field( m_fSecondsLeft, m_uOwnerGuid, m_uLinkedGuid );
    Mireo_ServerEntity_PickupObject::Fields( xRecord );
    Tovak_RequireOfRecord( xRecord, Tovak_Inventory::IsValidType( m_uItem ) );
    Mireo_ServerEntity_StaticObject::Fields( xRecord );
    Tovak_ServerEntity_PhysicalObject::Fields( xRecord );
}

void Tovak_ServerEntity_PickupObject::ReadChunk( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_PhysicalObject::ReadChunk( xRecord );
    // After a failed read the item type can't be relied on, and the lines below depend on it.
    if ( xRecord.HasFailed() )
        return;

    SetObjectFlag( OBJECT_SOLID, IsExplosive( GetItemType() ) );
    // In a networked game, a negative respawn time keeps the level's item out from the start, not
    // just after it was taken.
    if ( IsFromLevel() && Tovak_Game_Mode::IsGameNetworked() && GetRespawnSeconds() < 0.0f )
        SetInactive( true );
}

void Tovak_ServerEntity_PickupObject::SendCreateMessage()
{
    if ( !CanSendCreate() )
        return;

    const auto xCreate = Tovak_Message_PickupObject_Create::Pack( *this );
    SendReliably( Mireo_Network::CreateMessage( TOVAK_MSG_CLIENTCREATE, xCreate, m_usClassification ) );
    AfterSendCreate();
}

// ---- Frame ----

void Tovak_ServerEntity_PickupObject::Process()
{
    if ( !CanUpdate() )
        return;

    Tovak_ServerEntity_PhysicalObject::Process();
    Mireo_ServerEntity_PickupObject::Process();
    // Only a level's item that was taken waits to return. A negative time means never, and a
    // run-time pickup must not be counted here, as its own Process does that.
    if ( !m_bTaken || !IsFromLevel() || m_fSecondsLeft < 0.0f || IsMarkedForDeletion() )
        return;

    // A respawn time of 0 passes the test above and drops to 0 or below here, so the item returns
    // on the first pass.
    m_fSecondsLeft -= Mireo_Timers::GetGameFrameTime();
    if ( m_fSecondsLeft <= 0.0f )
        ComeBack();
}

void Tovak_ServerEntity_PickupObject::Update()
{
    // Clients learn only whether to hide it; what it is and where it lies go out in the create
    // message.
    const Tovak_Message_PickupObject xUpdate = { IsHiddenFromClients() };
    SendMessage( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, xUpdate, m_usClassification ), MIREO_DEST_CLIENT_ENTITY );
}

// ---- Events ----

bool Tovak_ServerEntity_PickupObject::HandleMessage( const Mireo_Message* pxMessage )
{
    return Tovak_ServerEntity_PhysicalObject::HandleMessage( pxMessage );
}

bool Tovak_ServerEntity_PickupObject::CollectBy( Tovak_ServerEntity_Player& xPlayer )
{
    const Tovak_Item_Type eItem = GetItemType();
    Tovak_Weapon_System* const pxWeapons = xPlayer.GetWeaponSystem();
    // All refusals come before anything changes hands, so a false result leaves both the player
    // and the pickup as they were. The weapon system is tested here because the next step uses it.
    if ( !CanBePickedUp() || IsDestroyed() || xPlayer.IsDestroyed() || !pxWeapons ||
         !Tovak_Game_Mode::IsInteractionAllowed( xPlayer.m_eTeam, eItem, m_eTeam ) )
        return false;

    // The player's weapon system decides how much of the offer he can take. If that is nothing,
    // the item stays where it is.
    const int iAmount = pxWeapons->GetPickupAmount( eItem, GetOfferedAmount( eItem, GetLoadedRounds() ) );
    if ( iAmount <= 0 )
        return false;

    // The items are handed over first, while the type and the loaded rounds are still there to
    // read; BeTaken may end the pickup.
    pxWeapons->AddItems( eItem, iAmount, TOVAK_PLACEMENT_PICKED_UP, GetLoadedRounds() );
    BeTaken( &xPlayer );
    return true;
}

bool Tovak_ServerEntity_PickupObject::RemoveDogtag()
{
    // The taken flag makes a second call return false, so a caller can count each dogtag once.
    if ( GetItemType() != TOVAK_ITEM_DOGTAG || m_bTaken )
        return false;

    BeTaken( nullptr );
    return true;
}

void Tovak_ServerEntity_PickupObject::BeTaken( const Mireo_Entity* pxCollector )
{
    m_bTaken = true;
    // Only a level's item in a networked game returns. It goes on to Leave for its countdown,
    // while for others Collect is the last step before the state message.
    const bool bComesBack = IsFromLevel() && Tovak_Game_Mode::IsGameNetworked();
    Collect( pxCollector, !bComesBack );
    if ( bComesBack )
        Leave();
    SendDamageStateMessages( DAMAGE_STATE_TAKEN );
}

void Tovak_ServerEntity_PickupObject::Leave()
{
    m_bTaken = true;
    // Kill comes here for every kind of pickup, so the same test as in BeTaken is needed: what
    // can't come back is destroyed.
    if ( !IsFromLevel() || !Tovak_Game_Mode::IsGameNetworked() )
        return Destroy();

    // This may be -1; Process then never counts, and the item stays inactive.
    m_fSecondsLeft = GetRespawnSeconds();
    SetInactive( true );
}

void Tovak_ServerEntity_PickupObject::ComeBack()
{
    // Both flags must go, or CollectBy's item would still count as used up: Kill and RemoveDogtag
    // refuse while m_bTaken is set.
    m_bTaken = m_bEmptied = false;
    m_fSecondsLeft = 0.0f;
    // Detonate passes this GUID on as the owner of the blast, so a link from the item's last round
    // must not carry over.
    m_uLinkedGuid = MIREO_GUID_UNREGISTERED;
    SetHealth( PICKUP_HEALTH );
    SetInactive( false );
    SendCreateMessage(); // when somebody joined meanwhile, all were told that it is broken
}

// It is gone before it blows up: the blast may well reach it again, through another explosive.
void Tovak_ServerEntity_PickupObject::Kill()
{
    // An item that was collected, or is waiting to return, can't be blown up.
    if ( m_bTaken || IsMarkedForDeletion() )
        return;

    m_bTaken = true;
    Tovak_ServerEntity_PhysicalObject::Kill();
    Leave();
    Detonate();
}

void Tovak_ServerEntity_PickupObject::Detonate()
{
    // What has no detonation just disappears. The blast gets a copy of the position, so nothing
    // that happens to the pickup meanwhile can move the point it works with.
    if ( const Detonation pfnDetonate = GetDetonation( GetItemType() ) )
        pfnDetonate( Mireo_Vector_3{ GetPosition() }, m_uLinkedGuid );
}

// ---- Questions ----

bool Tovak_ServerEntity_PickupObject::IsExplosive( Tovak_Item_Type eItem )
{
    return GetDetonation( eItem );
}

Tovak_Item_Type Tovak_ServerEntity_PickupObject::GetItemType() const
{
    return static_cast<Tovak_Item_Type>( m_uItem );
}

bool Tovak_ServerEntity_PickupObject::IsFromLevel() const
{
    // The classification alone tells the two kinds apart: the run-time constructor replaces it
    // with its own.
    return m_usClassification == MireoEntityClass_PickupObject;
}

float Tovak_ServerEntity_PickupObject::GetRespawnSeconds() const
{
    constexpr float USUAL_SECONDS = 60.0f; // of one that the settings leave alone
    // The settings' time applies if the item follows them or if custom weapons are on; with
    // neither, it is 60 seconds.
    if ( !m_bFollowsSettings && !Tovak_Game_Mode::GetModeOptions().m_bCustomWeapons )
        return USUAL_SECONDS;
    // The time depends on the item and on how many players there are now, so it may differ at each
    // taking. A result of 45 stays 45, and -5 becomes -1.
    return std::max( Tovak_Inventory::GetPickupRespawnTime( GetItemType(), GetNumberOfPlayersInGame() ), PICKUP_NEVER );
}

int Tovak_ServerEntity_PickupObject::GetMaterialID() const
{
    return TOVAK_RESISTANCE_PICKUP;
}

// Asked with a direction, it answers with the blast resistance, whichever direction that is; asked
// without one, with the plain pickup resistance.
int Tovak_ServerEntity_PickupObject::GetMaterialIDForDirection( const Mireo_Vector_3& ) const
{
    return TOVAK_RESISTANCE_PICKUP_BLAST;
}

// ---- Made at run time ----

Tovak_ServerEntity_RuntimePickup::Tovak_ServerEntity_RuntimePickup( uint32_t uGuid )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_StaticObject( false ), Tovak_ServerEntity_PickupObject( uGuid )
{
    // With this class IsFromLevel is false, so the base's Process leaves the timer alone and Leave
    // destroys the pickup.
    m_usClassification = TovakEntityClass_RuntimePickup;
    m_fSecondsLeft = ENDLESS_LIFE;
}

Tovak_ServerEntity_RuntimePickup* Tovak_ServerEntity_RuntimePickup::Spawn( Tovak_Item_Type eItem, const Mireo_Vector_3& xPosition,
                                                                           const Mireo_Matrix_3x3& xOrientation, Tovak_Team eTeam,
                                                                           const Mireo_ServerEntity_PhysicalObject* pxOwner,
                                                                           uint32_t uLinkedGuid, float fLifeSeconds )
{
    // In a networked game the inventory's life replaces the caller's, so a request for 20 seconds
    // lasts as long as the settings say. ENDLESS_LIFE or more is kept as it was asked for.
    if ( Tovak_Game_Mode::IsGameNetworked() && fLifeSeconds < ENDLESS_LIFE )
        fLifeSeconds = Tovak_Inventory::GetRuntimePickupLife( eItem, GetNumberOfPlayersInGame() );
    // This also catches a life of zero or less from the settings. Callers must expect null, which
    // means that nothing was made.
    if ( fLifeSeconds <= 0.0f )
        return nullptr;

    auto* const pxPickup = new Tovak_ServerEntity_RuntimePickup( MIREO_GUID_UNREGISTERED );
    pxPickup->SetItemType( eItem );
    pxPickup->Place( xPosition, xOrientation );
    pxPickup->m_eTeam = eTeam;
    pxPickup->m_uOwnerGuid = pxOwner ? pxOwner->GetGuid() : MIREO_GUID_UNREGISTERED;
    pxPickup->m_uLinkedGuid = uLinkedGuid;
    pxPickup->m_fSecondsLeft = fLifeSeconds;
    // Sent last, because the message is packed from the object and must find its type, place and
    // team set.
    pxPickup->SendCreateMessage();
    return pxPickup;
}

void Tovak_ServerEntity_RuntimePickup::Process()
{
    // The base goes first and may mark the pickup for deletion; the check below then keeps it from
    // being destroyed a second time.
    Tovak_ServerEntity_PickupObject::Process();
    m_fSecondsLeft -= Mireo_Timers::GetGameFrameTime();
    if ( m_fSecondsLeft <= 0.0f && !IsMarkedForDeletion() )
        Destroy();
}
