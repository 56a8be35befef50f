#pragma once

// The headgear, packs and pouches that the soldiers of the two armies draw lots for.

#include "Game/Tovak_Game_Types.h"
#include "Weapons/Tovak_Item_Info.h"

class Tovak_Attachment_Kit
{
public:
    // The model for the head, the pack's point or a pouch's. Each that his variant has is as likely as none, which is 0.
    static uint32_t Draw( Tovak_Attach_Point ePoint, Tovak_Team eTeam, int iSkinType, int iVariant );
};
