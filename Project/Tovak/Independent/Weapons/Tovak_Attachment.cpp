/*
 * Answers what belongs where on a character's body: marker names for points, and the point, type
 * and worn model of each item, taken from the inventory's item table. Two tables, of models by
 * item and of items by point, are built on their first use and never change after it, so the
 * inventory and animation data must be ready by then. IsCompatibleModel relies on the order within
 * the second table.
 */
#include "Weapons/Tovak_Attachment.h"

#include "Animation/Tovak_Animation.h"
#include "Core/Mireo_Assert.h"
#include "Weapons/Tovak_Inventory.h"

#include <algorithm>
#include <array>
#include <vector>

const char* Tovak_Attachment::GetAttachPointName( int iPoint )
{
    // In the order of the point numbers, which index it; a new point needs its marker at the same
    // place.
    static constexpr const char* s_aszMarkers[TOVAK_NUM_ATTACH_POINTS] = { "hel",  "pk1", "pk2",    "pk3",   "binoc", "knife",
                                                                           "mach", "pan", "pistol", "rifle", "MG42" };
    return MIREO_VERIFY( iPoint >= 0 && iPoint < TOVAK_NUM_ATTACH_POINTS, "Invalid attachment point" ) ? s_aszMarkers[iPoint]
                                                                                                       : nullptr;
}

const char* Tovak_Attachment::GetGorePointName( int iGorePoint )
{
    static constexpr const char* s_aszMarkers[TOVAK_NUM_GORE_POINTS] = { "gore_head",   "gore_u_chest", "gore_l_chest",
                                                                         "gore_ur_arm", "gore_lr_arm",  "gore_ul_arm",
                                                                         "gore_ll_arm", "gore_ur_leg",  "gore_lr_leg",
                                                                         "gore_ul_leg", "gore_ll_leg" };
    if ( !MIREO_VERIFY( iGorePoint >= 0 && iGorePoint < TOVAK_NUM_GORE_POINTS, "Invalid gore attachment point" ) )
        return nullptr;
    return s_aszMarkers[iGorePoint];
}

Tovak_Attach_Point Tovak_Attachment::GetItemAttachPoint( Tovak_Item_Type eType )
{
    return Tovak_Inventory::GetInfo( eType ).m_eAttachPoint;
}

Tovak_Attachment_Type Tovak_Attachment::GetItemAttachmentType( Tovak_Item_Type eType )
{
    return Tovak_Inventory::GetInfo( eType ).m_eAttachmentType;
}

uint32_t Tovak_Attachment::GetItemAttachModel( Tovak_Item_Type eType )
{
    // An item without a point keeps 0, except for the three named here, which get a model all the
    // same.
    static const auto s_auModels = [] {
        std::array<uint32_t, TOVAK_NUMBER_OF_ITEM_TYPES> auModels = {};
        for ( int iType = 0; iType < TOVAK_NUMBER_OF_ITEM_TYPES; ++iType )
        {
            const Tovak_Item_Type eItem{ iType };
            if ( GetItemAttachPoint( eItem ) != TOVAK_POINT_NONE || eItem == TOVAK_ITEM_SMOKE_GRENADE ||
                 eItem == TOVAK_ITEM_TRIPWIRE_GRENADE || eItem == TOVAK_ITEM_STAKE )
                auModels[iType] = Tovak_Animation::GetAttachableHash( GetItemAttachmentType( eItem ) );
        }
        return auModels;
    }();
    // Tested before indexing, so a type that doesn't exist gives 0.
    return Tovak_Inventory::IsValidType( eType ) ? s_auModels[eType] : 0;
}

// In the order of their types; but of pistols and machine guns, the last one first.
std::span<const Tovak_Item_Type> Tovak_Attachment::GetItemsOfPoint( Tovak_Attach_Point ePoint )
{
    static const auto s_aaeItems = [] {
        std::array<std::vector<Tovak_Item_Type>, TOVAK_NUM_ATTACH_POINTS> aaeItems;
        for ( int iType = TOVAK_ITEM_NULL + 1; iType < TOVAK_NUMBER_OF_ITEM_TYPES; ++iType )
        {
            const Tovak_Attach_Point eOwn = GetItemAttachPoint( Tovak_Item_Type{ iType } );
            // Points before the stick grenades' keep empty lists, since no item is to decide what
            // they show.
            if ( eOwn >= TOVAK_POINT_STICK_GRENADES && eOwn < TOVAK_NUM_ATTACH_POINTS )
                aaeItems[eOwn].push_back( Tovak_Item_Type{ iType } );
        }
        std::ranges::reverse( aaeItems[TOVAK_POINT_PISTOL] );
        std::ranges::reverse( aaeItems[TOVAK_POINT_MACHINE_GUN] );
        return aaeItems;
    }();
    // Not checked: the point must be a real one, not TOVAK_POINT_NONE.
    return s_aaeItems[ePoint];
}

// True if the shown model stands before the new one in the list of the same point. In a list A, B,
// C, with B new, a shown A gives true and a shown C false. The same model gives false, and so does
// a shown one that isn't in the list, because its search stops at the end, behind the new one.
bool Tovak_Attachment::IsCompatibleModel( uint32_t uShown, uint32_t uNew )
{
    for ( const Tovak_Attach_Point ePoint :
          { TOVAK_POINT_MACHINE_PISTOL, TOVAK_POINT_LAUNCHER, TOVAK_POINT_RIFLE, TOVAK_POINT_MACHINE_GUN } )
    {
        const std::span<const Tovak_Item_Type> aeItems = GetItemsOfPoint( ePoint );
        const auto xNew = std::ranges::find( aeItems, uNew, GetItemAttachModel );
        if ( xNew != aeItems.end() )
            return std::ranges::find( aeItems, uShown, GetItemAttachModel ) < xNew;
    }
    // Models of other points, pistols among them, are never compatible.
    return false;
}

uint32_t Tovak_Attachment::GetPoint( int iPoint ) const
{
    // The name is asked for only as a range check, which also reports a bad point.
    return GetAttachPointName( iPoint ) ? m_auModels[iPoint] : 0;
}
