#pragma once

// The server half of a human whom an AI drives. He owns that AI and the director of his own corpse, takes the level's goals, and
// decides each frame what of his AI runs: nothing while he is dead or wounded, or has nothing to do and no player is near. What
// he does in each state of mind is left to the derived class.

#include "Entity/Dynamic/Human/Tovak_ServerEntity_Human.h"
#include "Entity/Event/Tovak_GoalData.h"

class Tovak_Director_Corpse;
class Tovak_ServerEntity_Player;

class Tovak_ServerEntity_NPC : public Tovak_ServerEntity_Human
{
public:
    static constexpr int NO_LIMP = TOVAK_NUM_HUMAN_BONES;
    static constexpr float MOST_ALARMED = 150.0f;

    // ---- Life ----

    ~Tovak_ServerEntity_NPC() override = 0;

    // ---- Frame ----

    void Process() override;

    // ---- Events ----

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    virtual bool HandleGoalMessage( const Mireo_Message& xMessage );

    void ApplyDamage( const Tovak_ImpactData& xImpact, uint32_t uExceptForPlayer ) override;
    using Tovak_ServerEntity_Human::ApplyDamage;
    bool HandleImpactWhileDead( const Tovak_ImpactData& xImpact, const Mireo_Vector_3& xPoint ) const override;

    virtual void EnterIdle() = 0;
    virtual void EnterSuspicious() = 0;
    virtual void EnterAlerted() = 0;
    virtual void EnterFollowingGoal() = 0;
    virtual void SetInCover( bool bInCover ) = 0;

    // ---- Questions ----

    bool IsNPC() const override { return true; }
    Tovak_Weapon_System* GetWeaponSystem() const override { return m_pxWeaponSystem.get(); }
    Tovak_AI_System* GetAISystem() const override { return m_pxAISystem.get(); }
    Tovak_AI_TargetSelection* GetAIObject() const override { return m_pxTargetSelection.get(); }

    // That of his body, once it lies still, and while he is wounded.
    Tovak_Director* GetDirector() const override;
    Tovak_Director* GetSecondaryDirector() const override { return GetDirector(); }
    bool IsDirectorBusy() const override;

    // From his client half: an old wound makes him flinch like a new one, but tells him nothing.
    void NotePainTwitch()
    {
        m_bOldWound = !m_bHitThisFrame;
        m_bHitThisFrame = true;
        m_fTimeSinceHit = 0.0f;
    }

    bool HasBeenHit() const { return m_bHitThisFrame; } // and has not reacted yet
    bool IsNewGoal() const { return m_bNewGoal; }
    bool IsDefaultVariant() const { return m_iCharacterVariant == 0; } // a civilian
    bool CanReactToHit() const;                                        // by limping
    static bool IsReactiveBone( int iBone );
    bool IsLimping() const { return m_iLimpBone != TOVAK_BONE_ROOT && m_iLimpBone != NO_LIMP; }
    bool HasVantarRifle() const; // a marksman's
    bool IsWeaponBusy() const;   // he has nothing to fire with

    virtual bool IsIdle() const = 0;
    virtual bool ShouldFollowGoal() const = 0;
    virtual bool IsFollowingGoal() const = 0;
    virtual bool IsUnderTeamOrders() const = 0;
    virtual bool IsInManoeuvre() const = 0;

    // ---- His state ----

    GenericGoalData m_xGenericGoalData; // not saved: the goal entity gives it again
    bool m_bNewGoal = false;
    bool m_bGoalCanInterrupt = false;

    Mireo_Vector_3 m_xSavedVector = {}; // what he looks at; his client half gets it
    float m_fTimeSinceHit = 5e29f;      // seconds
    float m_fAlarmLevel = 0.0f;         // grows when a player hits comrades near him, or he learns of an enemy, and fades
    int m_iLimpBone = NO_LIMP;          // where the hit went that makes him limp
    int m_iSavedWord = -1;              // only kept
    bool m_abSavedFlag[5] = {};         // his AI names those that it uses

    bool m_bBulletCamAllowed = false;
    bool m_bNeverGoProne = false;
    bool m_bNoRagdoll = false;
    bool m_bRagdoll = false; // he has become one

protected:
    Tovak_ServerEntity_NPC();

    void Fields( Mireo_RecordCursor& xRecord ) override;

    virtual void SetLastAttacker( uint32_t uGuid ) = 0;
    virtual void CheckPlayerNoticed() = 0;
    virtual void NotePlayerHit() = 0;
    virtual void ReactToHit() = 0;
    virtual void UpdateAIState() = 0;
    virtual void OnTakenHostage() = 0;

    bool MayBecomeRagdoll() const override { return !m_bNoRagdoll; }
    bool HasBeenRagdoll() const override { return m_bRagdoll; }
    void OnBecameRagdoll() override { m_bRagdoll = true; }

    std::unique_ptr<Tovak_Weapon_System> m_pxWeaponSystem; // the constructor of the derived class makes it
    const std::unique_ptr<Tovak_AI_System> m_pxAISystem;
    const std::unique_ptr<Tovak_AI_TargetSelection> m_pxTargetSelection;
    bool m_bHitThisFrame = false;
    bool m_bOldWound = false; // that is all that has hit him; not saved

private:
    void LogStrayPatrolPoints() const;

    void UpdateMind();
    void UpdateDeadBody();
    void UpdateWoundedBody();
    bool IsAINeeded() const;
    void UpdateAI();
    void MoveOrThink();
    void Collapse();
    bool HasJustKilledLastPlayer() const;
    void MoveWithCoverAnim();

    void NoteHit( const Tovak_ImpactData& xImpact );
    void ShrinkSphereOfInfluence();
    void LetGoOfWeapon();

    const std::unique_ptr<Tovak_Director_Corpse> m_pxCorpseDirector;

    // While an animation of leaning out of cover places him.
    int m_ePlacingAnim = TOVAK_ANIM_NULL;
    Mireo_Vector_3 m_xPlacementOrigin = {};
    bool m_bPlacing = false; // until there is no room
};
