#pragma once

// Soldiers of a level who fight together. Twice a second the team looks at those of its members who are alerted and free, and if
// one of its manoeuvres suits how things stand, it locks them and lets that lead them. Wherever it has led them they fight by
// themselves.
//
// A manoeuvre that is under way is not saved: after a load the team releases whoever is still locked, and thinks again.

#include "Ai/Tovak_AI_Clock.h"
#include "Ai/Tovak_AI_Team_Manoeuvre.h"

class Tovak_AI_Team final : public Mireo_ServerEntity
{
public:
    explicit Tovak_AI_Team( uint32_t uGuid );
    ~Tovak_AI_Team() override;

    void Process() override;

    std::vector<uint32_t> m_auMemberGuids;
    std::vector<uint32_t> m_auManoeuvreGuids; // the first that suits is taken

private:
    void Fields( Mireo_RecordCursor& xRecord ) override;

    void Think();
    void Lead();
    void DropUnfitElements();
    void ReleaseAll();
    bool ReadSituation(); // of the squad; false when they know of no enemy
    bool AreHalfOutOfAction() const;

    Tovak_AI_Squad m_xSquad;
    uint32_t m_uRunningGuid = MIREO_GUID_UNREGISTERED;
    Tovak_AI_Timer m_xNextThought;
    Tovak_AI_Timer m_xTimeLimit;
    bool m_bHasRegrouped = false; // it does that once
    bool m_bJustMade = true;
};
