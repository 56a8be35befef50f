#pragma once

// A skin: the skeleton of one model with its rest pose, hit boxes, marker points, sounds and coarser levels of detail. The chunk
// loaders fill it and check every count and index; frame code then trusts them. Mireo_Animation_System owns it until the next
// reset, and any number of Mireo_Animations share it.
//
// A level of detail holds only its name, switch distance and sections: everything else is asked of the base skin.

#include "Core/Mireo_CharString.h"
#include "Core/Mireo_Maths.h"

#include <memory>
#include <vector>

class Mireo_CollisionMesh;
class Mireo_Collision_Object;
class Mireo_RecordCursor;

inline constexpr int MIREO_MAX_NO_OF_BONES_PER_MODEL = 32;
inline constexpr int MIREO_BONE_NONE = -1; // as a parent or a marker's bone: the model itself

// Where a bone is, within its parent unless said otherwise.
struct Mireo_BonePose
{
    Mireo_Vector_3 m_xPosition = {};
    Mireo_Quat m_xRotation = MIREO_IDENTITY_QUAT;

    // xA at 0, xB at 1.
    static Mireo_BonePose Blend( const Mireo_BonePose& xA, const Mireo_BonePose& xB, float fT )
    {
        return { Mireo_Maths::Lerp( xA.m_xPosition, xB.m_xPosition, fT ),
                 Mireo_Quat::Slerp( xA.m_xRotation, xB.m_xRotation, fT ) };
    }

    // A pose that is given within this one, in the space that this one is given in.
    constexpr Mireo_BonePose operator*( const Mireo_BonePose& xInner ) const
    {
        return { m_xRotation.RotateVector( xInner.m_xPosition ) + m_xPosition, m_xRotation * xInner.m_xRotation };
    }
    constexpr Mireo_BonePose Inverse() const
    {
        return { m_xRotation.Conjugate().RotateVector( -m_xPosition ), m_xRotation.Conjugate() };
    }

    void Fields( Mireo_RecordCursor& xRecord );
};

// What rays hit of a bone, in the bone's own frame.
struct Mireo_SectionBoundingBox
{
    static constexpr uint32_t FLAG_HAS_BOX = 1;

    Mireo_AABB m_xBox = MIREO_EMPTY_AABB;
    uint32_t m_uFlags = 0;

    bool HasBox() const { return m_uFlags & FLAG_HAS_BOX; }
    void Fields( Mireo_RecordCursor& xRecord );
};

// A point of the surface that follows up to four bones. The first weight that is not above 0 ends the list.
struct Mireo_HierarchySection
{
    static constexpr int MAX_BONES = 4;
    static constexpr uint32_t RECORD_SIZE = 72;

    Mireo_Vector_3 m_axOffsets[MAX_BONES] = {}; // each in its bone's frame
    uint16_t m_ausBones[MAX_BONES] = {};        // not checked by the loader
    float m_afWeights[MAX_BONES] = {};

    void Fields( Mireo_RecordCursor& xRecord );
};

// A named place on a bone: a muzzle, a hand's grip, an eye.
struct Mireo_MarkerPoint
{
    Mireo_Vector_3 m_xPosition = {};
    Mireo_Matrix_3x3 m_xOrientation = MIREO_IDENTITY_3X3;
    int m_iBone = MIREO_BONE_NONE;
    uint32_t m_uNameHash = 0;
    Mireo_CharString m_xName;

    Mireo_BonePose GetPose() const { return { m_xPosition, Mireo_Quat::FromMatrix( m_xOrientation ) }; }
    void Fields( Mireo_RecordCursor& xRecord );
};

// What an animation's sound event of that key sounds like on this skin.
struct Mireo_HierarchySound
{
    int m_iKey = 0;
    uint32_t m_uSoundHash = 0;
};

class Mireo_Hierarchy
{
public:
    explicit Mireo_Hierarchy( const char* szName = "" );
    ~Mireo_Hierarchy();

    // ---- Building, in this order ----

    int AddBone( int iParent, const Mireo_BonePose& xRestPose ); // for skins built in code; gives its index
    void BuildRestPose();                                        // once the bones are there
    void SetupBB();                                              // once the section boxes are there: the box of the rest pose
    void AddMarkerPoint( const char* szName, int iBone, const Mireo_Vector_3& xPosition,
                         const Mireo_Matrix_3x3& xOrientation = MIREO_IDENTITY_3X3 );
    Mireo_Hierarchy& AddLOD( const char* szName, float fLODDistance ); // behind the coarsest so far

    // Each replaces the collision object.
    void SetCollisionBox( const Mireo_AABB& xBox );
    void SetCollisionMesh( std::unique_ptr<Mireo_CollisionMesh> pxMesh );

    void Clear(); // as new, and without a name

    // ---- Questions ----

    const char* GetName() const { return m_xName.GetString(); }
    bool IsSkinned() const { return m_iNumberOfSections != 0; } // drawn as one skinned strip, not as a rigid part for each bone
    bool HasSectionBoxes() const { return !m_pxSectionBoundingBoxData.empty(); }
    bool HasBone( int iBone ) const { return iBone >= 0 && iBone < NumberOfBones; }
    bool HasMarkerPoint( int iIndex ) const { return iIndex >= 0 && iIndex < std::ssize( m_pxMarkerPoints ); }

    const Mireo_CollisionMesh* GetCollisionObject() const;   // null unless it is a mesh
    const Mireo_Collision_Object* GetCollisionShape() const; // mesh, box or null
    const Mireo_AABB& GetCollisionBox() const;               // of the collision object, else m_xBoundingBox
    const Mireo_CollisionMesh* GetBoneCollisionMesh( int iBone ) const;

    // For a distance from the current camera. The narrower its view, the further the finer levels reach.
    const Mireo_Hierarchy* SelectLOD( float fDistance ) const;

    int FindMarkerPoint( uint32_t uNameHash ) const;         // the first of that name, or -1
    const Mireo_HierarchySound* FindSound( int iKey ) const; // any of that key, by chance; or null

    int NumberOfBones = 0;
    int m_iNumberOfSections = 0;
    std::vector<Mireo_HierarchySection> m_pxSections; // only levels of detail keep theirs

    // One for each bone; the first two may be empty instead.
    std::vector<std::unique_ptr<Mireo_CollisionMesh>> m_pxBoneCollisionMeshes;
    std::vector<Mireo_SectionBoundingBox> m_pxSectionBoundingBoxData;
    std::vector<int> ParentBone; // MIREO_BONE_NONE for bone 0, a smaller index for every other
    std::vector<Mireo_BonePose> BoneRestPose;
    std::vector<Mireo_Vector_3> BoneRestPosition;      // in model space
    std::vector<Mireo_Matrix_3x3> BoneRestOrientation; // the INVERSE of the orientation in model space

    Mireo_CharString m_xName;
    uint32_t m_uNameHash = 0;
    std::vector<Mireo_MarkerPoint> m_pxMarkerPoints;

    Mireo_Hierarchy* m_pxPrevLOD = nullptr;
    std::unique_ptr<Mireo_Hierarchy> m_pxNextLOD;
    float m_fLODDistance = 0; // from here on this level is drawn: 0.59 of the metres in a view of 75 degrees

    std::vector<Mireo_HierarchySound> m_pxSounds; // by ascending key
    float m_fRadius = 0;                          // half the diagonal of the box
    Mireo_AABB m_xBoundingBox = {};

private:
    Mireo_Hierarchy& operator=( Mireo_Hierarchy&& );

    std::unique_ptr<Mireo_Collision_Object> m_pxCollisionObject;
    bool m_bCollisionObjectIsMesh = false;
};
