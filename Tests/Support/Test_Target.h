#pragma once

// A client object for rays to hit: a box, with a dynamics block of its own and no server half. It is human when its
// classification is that of a soldier or a player. Needs a Test_EntityWorld, which owns it, inside a Test_World.

#include "Animation/Mireo_Animation.h"
#include "Dynamics/Mireo_Collision_Object.h"
#include "Entity/Tovak_ClientEntity_PhysicalObject.h"
#include "Entity/Tovak_EntityClass.h"

#include <functional>
#include <optional>

inline constexpr Mireo_AABB TEST_STANDING_MAN = { -0.3f, 0.3f, -1.8f, 0.0f, -0.3f, 0.3f };
inline constexpr Mireo_AABB TEST_PANE = { 0.0f, 0.02f, -2.0f, 0.0f, -1.0f, 1.0f }; // across the x axis

class Test_Target : public Tovak_ClientEntity_PhysicalObject
{
public:
    static Test_Target& Add( uint16_t usClassification, const Mireo_Vector_3& xPosition, const Mireo_AABB& xBox );

    void MoveTo( const Mireo_Vector_3& xPosition, float fHeading = 0.0f ); // with its block, at once

    bool LineCheck( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput ) override;
    bool RefineBulletHit( const Mireo_LOS_InputData& xInput, Tovak_LOS_BulletHit& xHit ) override;

    bool IsHuman() const override { return m_usClassification == TovakEntityClass_NPC || IsPlayer(); }
    bool IsPlayer() const override { return m_usClassification == TovakEntityClass_Player; }
    const Mireo_Collision_Object* GetExtents() const override { return &m_xBody; }

    Mireo_Collision_Box m_xHitBox;               // what rays meet; at first the box of its body
    std::optional<Mireo_Animation> m_xAnimation; // a posed human, in its place
    bool m_bDead = false;                        // only bullet tests hit it
    bool m_bOnlyGrazed = false;                  // the second look at a bullet's hit empties it
    int m_iTimesTested = 0;
    std::function<void()> m_fnWhenTested;

private:
    Test_Target( uint16_t usClassification, const Mireo_AABB& xBox );

    Mireo_Collision_Box m_xBody;
};
