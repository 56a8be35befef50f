#pragma once

// One row of the table of item types. Ask Tovak_Inventory: some answers also depend on the kind of game.

#include "Animation/Tovak_Attachment_Type.h"
#include "Game/Tovak_Pickup_Class.h"
#include "Weapons/Tovak_Item_Type.h"

#include <array>

inline constexpr int TOVAK_FULL_MAGAZINE = -1; // as a number of loaded rounds

enum Tovak_Item_List : int32_t
{
    TOVAK_LIST_NULL = -1, // only a count, without an object
    TOVAK_LIST_WEAPONS,
    TOVAK_LIST_ITEMS,
    TOVAK_LIST_HANDS,
    TOVAK_NUM_LISTS
};

// From the launchers on, one carries a single weapon of each.
enum Tovak_Item_Group : int32_t
{
    TOVAK_GROUP_NONE,
    TOVAK_GROUP_PINEAPPLES,
    TOVAK_GROUP_STICK_GRENADES,
    TOVAK_GROUP_LAUNCHERS,
    TOVAK_GROUP_KNIFE,
    TOVAK_GROUP_PISTOLS,
    TOVAK_GROUP_AUTOMATIC_GUNS,
    TOVAK_GROUP_RIFLES
};

// Where on a character something is worn. The order is that of saves and messages.
enum Tovak_Attach_Point : int32_t
{
    TOVAK_POINT_HEAD,
    TOVAK_POINT_PACK,
    TOVAK_POINT_STICK_GRENADES, // else a pouch
    TOVAK_POINT_PINEAPPLES,     // the same
    TOVAK_POINT_BINOCULARS,
    TOVAK_POINT_KNIFE,
    TOVAK_POINT_MACHINE_PISTOL,
    TOVAK_POINT_LAUNCHER,
    TOVAK_POINT_PISTOL,
    TOVAK_POINT_RIFLE,
    TOVAK_POINT_MACHINE_GUN,
    TOVAK_NUM_ATTACH_POINTS,
    TOVAK_POINT_NONE = TOVAK_NUM_ATTACH_POINTS
};

struct Tovak_Item_Info
{
    enum Class : uint8_t
    {
        CLASS_NONE,
        CLASS_PLAIN,
        CLASS_HEALING,
        CLASS_GUN,
        CLASS_KNIFE,
        CLASS_PROJECTILE,
        CLASS_SLINGABLE,
        CLASS_EMPTY
    };

    enum Flag : uint32_t
    {
        COUNTED = 0x1,    // more can be picked up while some are held; nothing asks for it
        CONSUMABLE = 0x2, // a search of a body leaves it, unless told to take all
        SCOPED = 0x4,
        NO_FLASH = 0x8, // at the muzzle
        THROWN = 0x10,  // its muzzle is the hand
        PLANTABLE = 0x20,
        TWO_HANDED = 0x40,
        PUT_AWAY = 0x80,   // by a wounded soldier
        HELD_FIRE = 0x100, // the fire key works while it is held
        NO_COUNT = 0x200   // on the HUD
    };

    Tovak_Item_Type m_eType;
    Class m_eClass;
    Tovak_Item_List m_eList;
    Tovak_Item_Group m_eGroup;
    int m_iMagazineSize;
    Tovak_Item_Type m_eAmmoType;
    int m_iMaxCarry;
    int m_iAICarry;
    float m_fFireInterval; // seconds
    float m_fAIFireInterval;
    int m_iChoice; // when he may take any weapon: 1 before 2; 0 never
    uint32_t m_uFlags;

    int m_iNameText; // the next one describes it
    Tovak_Attach_Point m_eAttachPoint;
    Tovak_Attachment_Type m_eAttachmentType;
    uint32_t m_uGrip; // the TOVAK_ANIMFLAG of the motions with it; 0 for what can't be held
    Tovak_Pickup_Class m_ePickupClass;
    int m_iFireSoundID;
    int m_iPickupSoundID;
    std::array<int, 3> m_aiHandlingSoundIDs; // at the three moments that the motions mark
};
