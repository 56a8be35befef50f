#pragma once

// A limp human body: 23 nodes, with limits to the angles of its joints. It belongs to a Mireo_ClientEntity_Ragdoll, which holds
// it until it is first drawn and then steps it, through UpdateAll. It falls asleep when it lies still, or after 15 seconds; any
// push wakes it. The game places the nodes on a skeleton, and poses the skeleton from them.

#include "Core/Mireo_Types.h"
#include "Dynamics/Mireo_ConstrainedPhysics.h"

#include <memory>

inline constexpr int MIREO_MAX_RAGDOLLS = 50;
inline constexpr int MIREO_MAX_ACTIVE_RAGDOLLS = 4;

// A and B are no sides: arm A and leg B are the right ones.
enum Mireo_RagdollNode : int
{
    RAGDOLL_SHOULDER_A,
    RAGDOLL_NECK,
    RAGDOLL_SHOULDER_B,
    RAGDOLL_WAIST_A,
    RAGDOLL_WAIST_B,
    RAGDOLL_HIP_B,
    RAGDOLL_HIP_A,
    RAGDOLL_HEAD,
    RAGDOLL_ELBOW_A,
    RAGDOLL_HAND_A,
    RAGDOLL_ELBOW_B,
    RAGDOLL_HAND_B,
    RAGDOLL_KNEE_B_1, // either side of the knee: its hinge
    RAGDOLL_KNEE_B_2,
    RAGDOLL_THIGH_FRONT_B,
    RAGDOLL_SHIN_FRONT_B,
    RAGDOLL_ANKLE_B,
    RAGDOLL_KNEE_A_1,
    RAGDOLL_KNEE_A_2,
    RAGDOLL_THIGH_FRONT_A,
    RAGDOLL_SHIN_FRONT_A,
    RAGDOLL_ANKLE_A,
    RAGDOLL_CHEST,
    NUM_RAGDOLL_NODES
};

class Mireo_Ragdoll : public Mireo_ConstrainedPhysics
{
public:
    static constexpr int NUM_HIT_LOCATIONS = 27; // the bones of the skins that it fits
    using NodePositions = std::array<Mireo_Vector_3, NUM_RAGDOLL_NODES>;

    // ---- All ragdolls ----

    static void Initialise(); // when a game starts
    static void DestroyAll(); // with their entities
    static void Reset();
    static void UpdateAll(); // once a frame, before the dynamics

    static bool CanCreateRagdoll()
    {
        return s_iNumRagdolls < MIREO_MAX_RAGDOLLS && s_iNumActiveRagdolls < MIREO_MAX_ACTIVE_RAGDOLLS;
    }
    static int GetNumRagdolls() { return s_iNumRagdolls; }
    static int GetNextID() { return s_iNextID++; } // never the same twice, so that an old key finds nobody else
    static constexpr float GetMaxActiveTime() { return 15.0f; }

    // ---- One ----

    // At rest, with its joints brought within their limits.
    static std::unique_ptr<Mireo_Ragdoll> Create( const NodePositions& axPositions );
    ~Mireo_Ragdoll() override;

    bool Update();                                               // true when it has just hit something hard
    void Settle( std::span<const Mireo_Vector_3> axNodes = {} ); // until it lies still, at once; from there, if all are given
    void Wake() override;
    void AddRestTime( float fSeconds ) { m_fRestTime += fSeconds; }
    void AttachSound( int iHandle ); // it follows the body, and is destroyed when it has ended

    static Mireo_RagdollNode ConvertHitLocationToNode( int iHitLocation );
    const Mireo_Vector_3& GetNodePosition( Mireo_RagdollNode eNode ) const { return Nodes[eNode].m_xPosition; }
    NodePositions GetNodePositions() const;
    const Mireo_Vector_3& GetNodeData() const { return GetNodePosition( RAGDOLL_CHEST ); } // where it is

    // Across the shoulders, up the spine, and the product of the two; not quite orthogonal.
    const Mireo_Matrix_3x3& GetBodyFrame() const { return m_xBodyFrame; }

    bool m_bHeld = true;

private:
    struct BoneLayout;
    struct Knee;

    Mireo_Ragdoll();

    void AddBone( const BoneLayout& xLayout );
    void MoveTrunkOut();
    Mireo_Vector_3 GetTrunk() const;
    void PullLimbsBack();
    bool Advance( float fSeconds );
    void Step();
    float LimitInternalMotion( float fHalfStep, float fLimit );
    void ComputeBodyFrame();
    void ApplyDotProductConstraints();
    void DotProductConstraint( int iParent, int iChild, float fLimit );
    void ApplyKneeConstraint( const Knee& xKnee );
    void ConfineToOneSideOfPlane( int iBoneA, int iBoneB, Mireo_Vector_3& xPoint ) const;
    void Damp( std::span<Node> axNodes, float fShare );
    Mireo_Vector_3 SumNodeVelocities() const;
    void UpdateSound();

    static inline int s_iNumRagdolls = 0;
    static inline int s_iNumActiveRagdolls = 0; // as of the last UpdateAll, and those made since
    static inline int s_iNextID = 0;

    Mireo_Matrix_3x3 m_xBodyFrame = MIREO_IDENTITY_3X3;
    float m_fMotionLimit = 1000000.0f; // of the nodes among themselves; it only ever falls
    float m_fRestTime = 0.0f;          // seconds since it was last woken
    float m_fPreviousSpeed = 0.0f;
    float m_fTimeAccumulator = 0.0f;
    int m_iSound = MIREO_INVALID_HANDLE;
};
