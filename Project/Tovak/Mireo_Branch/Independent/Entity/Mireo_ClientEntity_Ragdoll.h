#pragma once

// A limp body as it is seen: a ragdoll, and the copy of a character's animation that it poses. Only clients have them, and no
// message makes one; it has no GUID, and is found by its key. The game's class says how the skeleton follows the nodes.
//
// It is not drawn in the frame of its first Render, which only lets it go: until then its owner draws himself.

#include "Core/Mireo_HashedList.h"
#include "Entity/Mireo_Entity_Renderable.h"

#include <memory>
#include <span>

class Mireo_Animation;
class Mireo_Ragdoll;

class Mireo_ClientEntity_Ragdoll : public Mireo_Entity_Renderable
{
public:
    ~Mireo_ClientEntity_Ragdoll() override;

    static inline Mireo_HashedList<Mireo_ClientEntity_Ragdoll, 1> s_xRagdollList;
    static Mireo_ClientEntity_Ragdoll* FindByKey( int iKey ); // null too for one that is marked

    void Process() override;                                // by Mireo_Ragdoll::UpdateAll
    void Settle( std::span<const Mireo_Vector_3> axNodes ); // see Mireo_Ragdoll
    void Render() override;
    bool LineCheck( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput ) override; // a hit names the owner

    void ApplyHit( int iHitLocation, const Mireo_Vector_3& xPush );   // the push is a way in one step
    void ApplyForce( const Mireo_Vector_3& xPoint, float fStrength ); // away from the point

    int GetKey() const { return m_iKey; }
    Mireo_Ragdoll& GetRagdoll() const { return *m_pxRagdoll; }
    Mireo_Animation& GetAnimation() const { return *m_pxAnimation; }

    // In the world. False until it has been posed, and without such a marker.
    bool GetMarkerPointPosition( uint32_t uMarkerHash, Mireo_Vector_3& xPosition ) const;

protected:
    // Neither may be null.
    Mireo_ClientEntity_Ragdoll( std::unique_ptr<Mireo_Ragdoll> pxRagdoll, std::unique_ptr<Mireo_Animation> pxAnimation,
                                uint32_t uOwner );

    virtual void PoseSkeleton() = 0; // writes every bone's place in the world into the animation's pose
    virtual void OnImpact() {}

private:
    uint32_t FindCameraMask() const;
    void Draw( uint32_t uCameraMask );
    void CheckHumanoid() const;

    const std::unique_ptr<Mireo_Ragdoll> m_pxRagdoll;
    const std::unique_ptr<Mireo_Animation> m_pxAnimation;
    const uint32_t m_uOwner;
    const int m_iKey;
    bool m_bPosed = false;
    bool m_bPoseIsStale = true;
};
