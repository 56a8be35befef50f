#pragma once

// Works out, on the server, what one player can do where he stands, offers it to his machine, and carries out what that asks for.
// An answer names its offer by the time stamp; the last ten are kept, and an answer to an older one is reported and dropped.
// Nothing is sent back for a request that fails: the next offer tells.

#include "Interface/Tovak_Action.h"

class Mireo_Message;
class Tovak_ServerEntity_Player;

inline constexpr int TOVAK_MAX_NUMBER_ACTIONS = 10;

class Tovak_Action_Manager
{
public:
    explicit Tovak_Action_Manager( Tovak_ServerEntity_Player& xOwner ) : m_xOwner( xOwner ) {}

    void Update();                                        // once a frame
    bool HandleRequest( const Mireo_Message* pxMessage ); // false unless it is TOVAK_MSG_ACTION_REQUEST

    // For a moment after he has done so.
    bool HasJustTaken() const { return m_bTook; }
    bool HasJustSwapped() const { return m_bSwapped; }

    const Tovak_Action_Offer& GetOffer() const { return m_axActionServer[m_iLastUsedElement]; } // as last sent

private:
    void UpdateOffer();
    void SendOffer( Tovak_Action_Offer xOffer );
    void UpdatePendingSwap();
    void UpdatePendingOrder();
    void CollectRifle();
    void CollectDogtags();

    const Tovak_Action_Offer* FindOffer( float fTimestamp ) const;
    void CarryOut( const Tovak_Action_Offer& xOffer, Tovak_Action_Class eClass, bool bHeld );
    bool PickUp( uint32_t uTarget, Tovak_Item_Type eItem );
    void StartCorpseSearch( uint32_t uBody );
    void NoteIf( bool bDone, bool& bWhat );

    Tovak_ServerEntity_Player& m_xOwner;
    float m_fTimeSinceEvaluation = 0.0f;
    float m_fTimeSinceSend = 0.0f;
    int m_iLastUsedElement = 0;
    std::array<Tovak_Action_Offer, TOVAK_MAX_NUMBER_ACTIONS> m_axActionServer;
    Tovak_Action_Offer m_xPendingSwap; // waits for the old item to leave him
    Tovak_Action_Offer m_xPendingOrder;
    float m_fBusyTime = 0.0f; // seconds left for the two below
    bool m_bTook = false;
    bool m_bSwapped = false;
};
