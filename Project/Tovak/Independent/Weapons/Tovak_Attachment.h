#pragma once

// What a character visibly wears: a model at each of eleven points of his skeleton, the colours of his eyes, and where he is
// wounded. Tovak_Attachment_Server decides it; Tovak_Attachment_Client shows it. Models are given as the hash ids of their names.

#include "Animation/Tovak_Human_Bones.h"
#include "Weapons/Tovak_Item_Info.h"

#include <array>
#include <span>

class Tovak_Attachment
{
public:
    static constexpr int NUM_EYES = 2;
    static constexpr int DEFAULT_EYE_COLOUR = 1;
    static constexpr int NO_EYE = 4; // as a colour

    using Models = std::array<uint32_t, TOVAK_NUM_ATTACH_POINTS>; // 0: nothing there

    // The names of the markers. A point that doesn't exist is reported, and gives null.
    static const char* GetAttachPointName( int iPoint );
    static const char* GetGorePointName( int iGorePoint );

    static Tovak_Attach_Point GetItemAttachPoint( Tovak_Item_Type eType );
    static Tovak_Attachment_Type GetItemAttachmentType( Tovak_Item_Type eType ); // in the hand, and on the ground
    static uint32_t GetItemAttachModel( Tovak_Item_Type eType );                 // on the body; 0 for what is not shown there

    // Whether a point keeps what it shows while the other is in his hands: that one is the spare, and came from nowhere.
    static bool IsCompatibleModel( uint32_t uShown, uint32_t uNew );

    Tovak_Attachment( const Tovak_Attachment& ) = delete;
    virtual ~Tovak_Attachment() = default;

    uint32_t GetOwnerGuid() const { return m_uOwner; }
    uint32_t GetPoint( int iPoint ) const;
    int GetEyeColour( int iEye ) const { return m_aiEyeColours[iEye != 0]; }

protected:
    explicit Tovak_Attachment( uint32_t uOwner ) : m_uOwner( uOwner ) {}

    static std::span<const Tovak_Item_Type> GetItemsOfPoint( Tovak_Attach_Point ePoint ); // the first that he holds is shown

    const uint32_t m_uOwner;
    Models m_auModels = {};
    std::array<int, NUM_EYES> m_aiEyeColours = { DEFAULT_EYE_COLOUR, DEFAULT_EYE_COLOUR };
    uint16_t m_usGoreBits = 0;
};
