#pragma once

// Shows a rat, alive or dead, and lets it squeak.

#include "Animation/Tovak_Animation.h"
#include "Entity/Tovak_ClientEntity_PhysicalObject.h"

#include <memory>

class Mireo_Animation;

class Tovak_ClientEntity_Rat final : public Tovak_ClientEntity_PhysicalObject
{
public:
    static void Create( const Mireo_Message* pxMessage ); // from its first update
    ~Tovak_ClientEntity_Rat() override;

    void Process() override;
    void Render() override;
    bool LineCheck( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput ) override;

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void OnDamage( const Tovak_ImpactData& xImpact ) override;

    int GetExtentsIndex() const override { return TOVAK_BOX_RAT; }

private:
    Tovak_ClientEntity_Rat();

    void SetType( Tovak_Rat_Type eType );
    void PlayAnim( int eState );
    void Squeak() const;

    std::unique_ptr<Mireo_Animation> m_pxAnimation; // null when the level has no such skin
    Tovak_Rat_Type m_eType = TOVAK_NUM_RAT_TYPES;
    int m_eCurrentAnim = TOVAK_ANIM_NULL;
    uint32_t m_uBehaviour = 0;
    float m_fSqueakTimer; // seconds to the next
};
