#pragma once

// What the server half of a human tells his client halves.

#include "Entity/Tovak_Message_Actor.h"

class Tovak_ClientEntity_Human;
class Tovak_ServerEntity_Human;

// What a human is doing. Sent to peers.
// clang-format off
enum TovakHumanFlag : uint32_t
{
    TovakHuman_LookAtTarget     = 1u << 0,
    TovakHuman_CoverLeft        = 1u << 1,  // never both
    TovakHuman_CoverRight       = 1u << 2,
    TovakHuman_HandsUp          = 1u << 3,
    TovakHuman_PuppetLatched    = 1u << 4,
    TovakHuman_LayingWire       = 1u << 5,  // players only
    TovakHuman_Seated           = 1u << 6,
    TovakHuman_PickUpLeft       = 1u << 7,  // these two as well
    TovakHuman_PickUpRight      = 1u << 8,
    TovakHuman_Leaning          = 1u << 9,
    TovakHuman_Armed            = 1u << 10, // what he holds is shown
    TovakHuman_WeaponRaised     = 1u << 11,
    TovakHuman_RockRaised       = 1u << 12,
    TovakHuman_Slinging         = 1u << 13, // never both
    TovakHuman_Unslinging       = 1u << 14,
    TovakHuman_PuttingDown      = 1u << 15,
    TovakHuman_Reloading        = 1u << 16,
    TovakHuman_Firing           = 1u << 17,
    TovakHuman_Binoculars       = 1u << 18,
    TovakHuman_PuppetBit15      = 1u << 19, // TOVAK_PUPPET_SHOWN_TO_CLIENTS
    TovakHuman_AimingHigh       = 1u << 20,
    TovakHuman_HasHostage       = 1u << 21,
    TovakHuman_HasSecondHostage = 1u << 22,
    TovakHuman_Sentry           = 1u << 23,
    TovakHuman_FaceAngry        = 1u << 24, // one face at most
    TovakHuman_FaceScared       = 1u << 25,
    TovakHuman_FaceSurprised    = 1u << 26,
    TovakHuman_FaceGloating     = 1u << 27,
    TovakHuman_FaceSuspicious   = 1u << 28,
    TovakHuman_FacePain         = 1u << 29,
    TovakHuman_EveryFace        = 0x3Fu << 24,
    TovakHuman_Spare            = 1u << 30,
    TovakHuman_SteppingUp       = 1u << 31
};
// clang-format on

// The first member of the records of soldiers and players.
struct Tovak_Message_Human
{
    static Tovak_Message_Human Pack( const Tovak_ServerEntity_Human& xHuman );
    static Tovak_Item_Type PackStateFlags( uint32_t& uFlags, const Tovak_ServerEntity_Human& xHuman ); // gives what he holds
    void Apply( Tovak_ClientEntity_Human& xHuman, float fTime ) const;

    static constexpr uint32_t GetNumFields() { return Tovak_Message_Actor::GetNumFields() + 8; }
    static void RegisterFields( Mireo_NetMsg& xType );

    Tovak_Message_Actor m_xActor;
    uint8_t m_ucSkin = 0;
    uint8_t m_ucShotSide = 0;
    uint8_t m_ucPosture = 0;
    uint8_t m_ucItem = 0;
    uint32_t m_uFlags = 0; // of TovakHumanFlag
    uint32_t m_uTarget = MIREO_GUID_UNREGISTERED;
    uint32_t m_uCarrier = MIREO_GUID_UNREGISTERED; // who carries him
    uint32_t m_uCorpse = MIREO_GUID_UNREGISTERED;  // whom he carries
};
static_assert( sizeof( Tovak_Message_Human ) == 84 );
