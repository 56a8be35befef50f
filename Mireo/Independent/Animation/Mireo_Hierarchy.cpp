/*
 * Builds a skin and answers questions about it. AddBone appends to the bone arrays, BuildRestPose
 * chains those poses into model space, and SetupBB joins the section boxes in that space, so they
 * must run in this order. SetupBB also supplies a collision box when no shape has been set. Levels
 * of detail form a chain in which each owns the next: AddLOD extends it and SelectLOD walks it by
 * distance. The Fields methods carry the smaller parts to and from their records.
 */
#include "Animation/Mireo_Hierarchy.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_Random.h"
#include "Core/Mireo_RecordCursor.h"
#include "Mesh/Mireo_CollisionMesh.h"

#include <algorithm>

namespace
{
// Switch distances are metres in a view of 105 degrees: this is 1 / the tangent of half of that.
constexpr float LOD_REFERENCE_TANGENT = 0.767327f;
}

void Mireo_BonePose::Fields( Mireo_RecordCursor& xRecord )
{
    // The same list serves reading and writing, so its order is the layout of the record.
    xRecord.Field( m_xPosition, m_xRotation );
}

void Mireo_SectionBoundingBox::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xBox, m_uFlags );
}

void Mireo_HierarchySection::Fields( Mireo_RecordCursor& xRecord )
{
    // Four offsets of 12 bytes, four indices of 2 and four weights of 4 make 48 + 8 + 16 = 72, the
    // RECORD_SIZE. Change them together.
    xRecord.Field( m_axOffsets, m_ausBones, m_afWeights );
}

void Mireo_MarkerPoint::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xPosition, m_xOrientation, m_iBone );
    // The hash isn't part of the record: it is worked out from the name after reading, so the two
    // can't disagree.
    if ( !xRecord.IsReading() )
        return xRecord.WriteText( m_xName.GetString() );

    m_xName = xRecord.ReadText();
    m_uNameHash = Mireo_CalculateHashID( m_xName.GetString() );
}

Mireo_Hierarchy::Mireo_Hierarchy( const char* szName ) : m_xName( szName ), m_uNameHash( Mireo_CalculateHashID( szName ) ) {}

// Defined here because the header merely declares the collision types, and a unique_ptr needs the
// whole type to delete what it owns.
Mireo_Hierarchy::~Mireo_Hierarchy() = default;
Mireo_Hierarchy& Mireo_Hierarchy::operator=( Mireo_Hierarchy&& ) = default;

// The first bone must have no parent and each later one a bone that is there already. So parents
// always have the smaller index, which BuildRestPose relies on. A refused bone is reported and
// changes nothing.
int Mireo_Hierarchy::AddBone( int iParent, const Mireo_BonePose& xRestPose )
{
    const bool bParentFits = NumberOfBones == 0 ? iParent == MIREO_BONE_NONE : HasBone( iParent );
    if ( !MIREO_VERIFY( bParentFits && NumberOfBones < MIREO_MAX_NO_OF_BONES_PER_MODEL, "Can't add this bone to skin %s.",
                        GetName() ) )
        return MIREO_BONE_NONE;

    ParentBone.push_back( iParent );
    BoneRestPose.push_back( xRestPose );
    return NumberOfBones++;
}

// One pass is enough, as a parent is finished before its children. With bone 0 at (0, 1, 0) and
// its child at (0, 0.5, 0), both unturned, the child ends at (0, 1.5, 0) in model space.
// BoneRestOrientation holds inverses, so the parent's is transposed before use and the result
// transposed again before it is stored.
void Mireo_Hierarchy::BuildRestPose()
{
    BoneRestPosition.resize( NumberOfBones );
    BoneRestOrientation.resize( NumberOfBones );
    for ( int iBone = 0; iBone < NumberOfBones; ++iBone )
    {
        const int iParent = ParentBone[iBone];
        // Bone 0 has MIREO_BONE_NONE as its parent, which must not be used as an index.
        const Mireo_Matrix_3x3 xParent = iBone == 0 ? MIREO_IDENTITY_3X3 : BoneRestOrientation[iParent].Transposed();
        const Mireo_Vector_3 xOrigin = iBone == 0 ? Mireo_Vector_3{} : BoneRestPosition[iParent];
        BoneRestPosition[iBone] = xParent * BoneRestPose[iBone].m_xPosition + xOrigin;
        BoneRestOrientation[iBone] = ( xParent * BoneRestPose[iBone].m_xRotation.ToMatrix() ).Transposed();
    }
}

void Mireo_Hierarchy::SetupBB()
{
    if ( !MIREO_VERIFY( HasSectionBoxes(), "Shouldn't be calling SetupBB() if section BB data hasn't been loaded/generated." ) )
        return;

    // The root of a skinned model has no surface.
    m_xBoundingBox = MIREO_EMPTY_AABB;
    for ( int iBone = IsSkinned() ? 1 : 0; iBone < NumberOfBones; ++iBone )
    {
        const Mireo_SectionBoundingBox& xSection = m_pxSectionBoundingBoxData[iBone];
        // Bones without a box are skipped. The transpose turns the stored inverse back into the
        // bone's orientation in the model.
        if ( xSection.HasBox() )
            m_xBoundingBox.Extend(
                xSection.m_xBox.Transformed( BoneRestOrientation[iBone].Transposed(), BoneRestPosition[iBone] ) );
    }

    // The radius of the empty box is infinite: every ray would start inside the model.
    if ( m_xBoundingBox.IsEmpty() )
        m_xBoundingBox = {};

    // A box of 3 by 4 by 12 has a diagonal of 13, and so a radius of 6.5.
    m_fRadius = m_xBoundingBox.GetSize().Magnitude() / 2;
    // A shape that was set earlier, such as a mesh from a loader, is kept.
    if ( !m_pxCollisionObject )
        SetCollisionBox( m_xBoundingBox );
}

void Mireo_Hierarchy::AddMarkerPoint( const char* szName, int iBone, const Mireo_Vector_3& xPosition,
                                      const Mireo_Matrix_3x3& xOrientation )
{
    if ( MIREO_VERIFY( iBone == MIREO_BONE_NONE || HasBone( iBone ), "Marker point %s is on no bone of its skin.", szName ) )
        m_pxMarkerPoints.push_back( { xPosition, xOrientation, iBone, Mireo_CalculateHashID( szName ), szName } );
}

Mireo_Hierarchy& Mireo_Hierarchy::AddLOD( const char* szName, float fLODDistance )
{
    // Passed on to the coarsest level, so levels must be added by ascending distance: SelectLOD
    // stops at the first one that is too far.
    if ( m_pxNextLOD )
        return m_pxNextLOD->AddLOD( szName, fLODDistance );

    m_pxNextLOD = std::make_unique<Mireo_Hierarchy>( szName );
    // A plain pointer back, as ownership runs the other way, from finer to coarser.
    m_pxNextLOD->m_pxPrevLOD = this;
    m_pxNextLOD->m_fLODDistance = fLODDistance;
    return *m_pxNextLOD;
}

void Mireo_Hierarchy::SetCollisionBox( const Mireo_AABB& xBox )
{
    m_pxCollisionObject = std::make_unique<Mireo_Collision_Box>( xBox );
    m_bCollisionObjectIsMesh = false;
}

void Mireo_Hierarchy::SetCollisionMesh( std::unique_ptr<Mireo_CollisionMesh> pxMesh )
{
    m_pxCollisionObject = std::move( pxMesh );
    m_bCollisionObjectIsMesh = true;
}

// Coarser levels and collision shapes are freed too, so pointers to them must not be kept across
// this.
void Mireo_Hierarchy::Clear()
{
    *this = Mireo_Hierarchy();
}

const Mireo_CollisionMesh* Mireo_Hierarchy::GetCollisionObject() const
{
    // The flag is what makes this cast valid. Both setters change it together with the pointer.
    return m_bCollisionObjectIsMesh ? static_cast<const Mireo_CollisionMesh*>( m_pxCollisionObject.get() ) : nullptr;
}

const Mireo_Collision_Object* Mireo_Hierarchy::GetCollisionShape() const
{
    return m_pxCollisionObject.get();
}

const Mireo_AABB& Mireo_Hierarchy::GetCollisionBox() const
{
    return m_pxCollisionObject ? m_pxCollisionObject->m_xAABB : m_xBoundingBox;
}

const Mireo_CollisionMesh* Mireo_Hierarchy::GetBoneCollisionMesh( int iBone ) const
{
    // Without bone meshes any index gives null; otherwise iBone must be a bone of this skin, as it
    // isn't checked here.
    return m_pxBoneCollisionMeshes.empty() ? nullptr : m_pxBoneCollisionMeshes[iBone].get();
}

const Mireo_Hierarchy* Mireo_Hierarchy::SelectLOD( float fDistance ) const
{
    // In a view of 75 degrees 100 m count as about 59, so a level with a switch distance of 60
    // isn't drawn yet. At 105 degrees 100 m stay 100.
    const float fScaled = fDistance * Mireo_Camera::GetCurrentCamera().GetStandardTangent() * LOD_REFERENCE_TANGENT;

    const Mireo_Hierarchy* pxLevel = this;
    while ( pxLevel->m_pxNextLOD && pxLevel->m_pxNextLOD->m_fLODDistance <= fScaled )
        pxLevel = pxLevel->m_pxNextLOD.get();
    return pxLevel;
}

int Mireo_Hierarchy::FindMarkerPoint( uint32_t uNameHash ) const
{
    const auto xFound = std::ranges::find( m_pxMarkerPoints, uNameHash, &Mireo_MarkerPoint::m_uNameHash );
    return xFound == m_pxMarkerPoints.end() ? -1 : static_cast<int>( xFound - m_pxMarkerPoints.begin() );
}

const Mireo_HierarchySound* Mireo_Hierarchy::FindSound( int iKey ) const
{
    // This is a binary search, so m_pxSounds must stay sorted by key; sounds that share a key then
    // lie side by side.
    const auto axRun = std::ranges::equal_range( m_pxSounds, iKey, {}, &Mireo_HierarchySound::m_iKey );
    if ( axRun.empty() )
        return nullptr;
    // A single sound is returned without drawing a random number.
    return axRun.size() == 1 ? &axRun[0] : &axRun[Mireo_Random::GetValue() / 2 % axRun.size()];
}
