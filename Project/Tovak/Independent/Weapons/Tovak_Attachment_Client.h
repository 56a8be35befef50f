#pragma once

// The client human's half of what he wears: it hangs the models on his body, as children that it owns. A body may be null, or go
// before this does.

#include "Weapons/Tovak_Attachment.h"

#include <memory>

class Mireo_Animation;
class Mireo_Message;
struct Mireo_LOS_InputData;
struct Tovak_LOS_BulletHit;

class Tovak_Attachment_Client : public Tovak_Attachment
{
public:
    explicit Tovak_Attachment_Client( uint32_t uOwner );
    ~Tovak_Attachment_Client() override;

    // TOVAK_MSG_ATTACHMENT_CLIENTUPDATE, which also tells the human what is in his hands; false for any other.
    bool HandleMessage( const Mireo_Message* pxMessage, Mireo_Animation* pxBody );

    void AttachAll( Mireo_Animation* pxBody ); // anew, as for another body
    void AttachModel( Mireo_Animation* pxBody, Tovak_Attach_Point ePoint, uint32_t uModel );

    // While he takes an item out or puts it away, it must be at its point whatever the server says. TOVAK_ITEM_NULL ends that.
    void SetHeldItem( Mireo_Animation* pxBody, Tovak_Item_Type eType );
    void UpdateRiflePose( bool bCarryingCorpse, bool bProne );

    void SetChildAlpha( float fAlpha );
    void SetChildOwnerId( uint32_t uGuid );
    Mireo_Animation* GetChildAnimation( int iPoint ) const; // null for none

    // A bullet that has hit him may go on into a grenade that he carries. True when that has changed the hit's attachment.
    bool LineCheckExplosives( const Mireo_Animation* pxBody, const Mireo_LOS_InputData& xInput, Tovak_LOS_BulletHit& xHit ) const;

private:
    void SetModels( Mireo_Animation* pxBody, const Models& auModels );
    void ReleaseHeldPoint( Mireo_Animation* pxBody );

    std::array<std::unique_ptr<Mireo_Animation>, TOVAK_NUM_ATTACH_POINTS> m_apxChildren;
    float m_fLastUpdateTime = 0.0f; // of the network clock
    Tovak_Item_Type m_eHeldItem = TOVAK_ITEM_NULL;
    Tovak_Attach_Point m_eModifiedPoint = TOVAK_POINT_NONE; // for the held item
    uint32_t m_uSavedModel = 0;                             // what that point shows meanwhile
};
