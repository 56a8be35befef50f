#pragma once

// TOVAK_MSG_ATTACHMENT_CLIENTUPDATE: what a human wears. What he holds goes with it, so that a weapon is never both in his hands
// and on his back.

#include "Weapons/Tovak_Attachment.h"

class Mireo_NetMsg;

struct Tovak_Message_Attachment
{
    static constexpr uint32_t GetNumFields() { return TOVAK_NUM_ATTACH_POINTS + 3 + Tovak_Attachment::NUM_EYES; }
    static void RegisterFields( Mireo_NetMsg& xType );

    uint32_t m_auModels[TOVAK_NUM_ATTACH_POINTS] = {};
    uint32_t m_uHumanFlags = 0; // of TovakHumanFlag
    uint16_t m_usGoreBits = 0;
    uint8_t m_ucHeldItem = 0;
    uint8_t m_aucEyeColours[Tovak_Attachment::NUM_EYES] = {};
    uint8_t m_aucUnused[3] = {};
};
static_assert( sizeof( Tovak_Message_Attachment ) == 56 );
