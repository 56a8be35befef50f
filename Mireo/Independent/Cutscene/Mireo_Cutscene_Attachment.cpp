/*
 * Hangs things on the markers of an animated actor, with one class for each kind, picked by
 * Create. Start prepares what a kind needs and switches it on if its flags say so; SetActive turns
 * that into a call of OnActiveChanged when the state flips, and Stop switches it off. A skin and a
 * glow are tied to the actor's animation at that moment and then follow it by themselves, while a
 * shape, an actor and an entity ask GetMarkerTransform for their place at each Render. The actor's
 * animation must therefore exist before Start, since a switch that finds no parent isn't tried
 * again until the next change.
 */
#include "Cutscene/Mireo_Cutscene_Attachment.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Mireo_AnimationAttachment_Corona.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_Timers.h"
#include "Cutscene/Mireo_Cutscene.h"
#include "Cutscene/Mireo_Cutscene_Actor_Hierarchy.h"
#include "Entity/Event/Mireo_ClientEntity_SoundController.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Object/Mireo_ClientEntity_AdvancedLight.h"
#include "Entity/Object/Mireo_ClientEntity_Effect.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "SpecialFX/Mireo_GlowSprite_System.h"

std::unique_ptr<Mireo_Cutscene_Attachment> Mireo_Cutscene_Attachment::Create( Mireo_Cutscene_AttachmentType eType,
                                                                              Mireo_Cutscene_HierarchyActor& xActor )
{
    // There is no default, so a compiler can warn of an enumerator without a case; a value outside
    // the enum drops through to the report.
    switch ( eType )
    {
    case MIREO_CUTSCENE_ATTACHMENT_ANIMATION: return std::make_unique<Mireo_Cutscene_AnimationAttachment>( xActor );
    case MIREO_CUTSCENE_ATTACHMENT_SHAPE: return std::make_unique<Mireo_Cutscene_ShapeAttachment>( xActor );
    case MIREO_CUTSCENE_ATTACHMENT_ACTOR: return std::make_unique<Mireo_Cutscene_ActorAttachment>( xActor );
    case MIREO_CUTSCENE_ATTACHMENT_ENTITY: return std::make_unique<Mireo_Cutscene_EntityAttachment>( xActor );
    case MIREO_CUTSCENE_ATTACHMENT_CORONA: return std::make_unique<Mireo_Cutscene_CoronaAttachment>( xActor );
    }
    MIREO_FAIL( "Unknown attachment type" );
    return nullptr;
}

// The overrides call this last, because it may run OnActiveChanged at once, and that needs the
// animation, the found actor or the held light to be ready.
void Mireo_Cutscene_Attachment::Start()
{
    if ( m_uFlags & FLAG_ACTIVE_FROM_START )
        SetActive( true );
}

void Mireo_Cutscene_Attachment::Stop()
{
    SetActive( false );
}

void Mireo_Cutscene_Attachment::SetActive( bool bActive )
{
    // The new state is stored before the call, so OnActiveChanged reads it from m_bActive and may
    // also take it back. Asking twice for the same state does nothing: off to on calls it, on to
    // on doesn't.
    if ( std::exchange( m_bActive, bActive ) != bActive )
        OnActiveChanged();
}

// On failure both outputs keep their old values. Mireo_Cutscene_ActorAttachment relies on this,
// for it passes in the attached actor's own position and orientation.
bool Mireo_Cutscene_Attachment::GetMarkerTransform( Mireo_Vector_3& xPosition, Mireo_Matrix_3x3& xOrientation ) const
{
    const Mireo_Animation* const pxAnimation = m_xActor.GetAnimation();
    Mireo_Vector_3 xMarkerPosition;
    Mireo_Matrix_3x3 xMarkerOrientation;
    if ( !pxAnimation || m_xMarkerName.empty() ||
         !pxAnimation->GetMarkerPointPosition( m_xMarkerName.c_str(), &xMarkerPosition, &xMarkerOrientation ) )
        return false;
    // The marker is given in the actor's space, so it is turned first and moved afterwards. With
    // the actor at (10, 0, 0) and turned so that x points along y, a marker at (1, 0, 0) comes out
    // at (10, 1, 0).
    xPosition = m_xActor.m_xPosition + m_xActor.m_xOrientation * xMarkerPosition;
    xOrientation = m_xActor.m_xOrientation * xMarkerOrientation;
    return true;
}

void Mireo_Cutscene_Attachment::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    xRecord.Text( m_xMarkerName );
    // A record of version 0 has just the marker's name here. The rest keeps its defaults: no name,
    // id 0, and active from the start.
    if ( iVersion >= 1 )
    {
        xRecord.Text( m_xName );
        xRecord.Field( m_iAttachmentID, m_uFlags );
    }
}

// ---- An animated skin ----

Mireo_Cutscene_AnimationAttachment::Mireo_Cutscene_AnimationAttachment( Mireo_Cutscene_HierarchyActor& xActor )
    : Mireo_Cutscene_Attachment( MIREO_CUTSCENE_ATTACHMENT_ANIMATION, xActor )
{
}

Mireo_Cutscene_AnimationAttachment::~Mireo_Cutscene_AnimationAttachment()
{
    // Stop frees the animation unless the cutscene is wrapping, so a last Stop outside a wrap has
    // to come before destruction.
    MIREO_ASSERT( !m_pxAnimation, "Should already have been deallocated" );
}

// The destructor doesn't give the names back, so this has to be called as well. It leaves both
// indices as they are, and a second call would remove the names again.
void Mireo_Cutscene_AnimationAttachment::ReleaseNames()
{
    m_xActor.Cutscene.RemoveAnimationName( m_iAnimationIndex );
    m_xActor.Cutscene.RemoveSkinName( m_iSkinIndex );
}

void Mireo_Cutscene_AnimationAttachment::Start()
{
    Mireo_Cutscene& xCutscene = m_xActor.Cutscene;
    xCutscene.m_xSkinNames.CheckIndex( m_iSkinIndex );
    xCutscene.m_xAnimationNames.CheckIndex( m_iAnimationIndex );
    const std::string& xSkin = xCutscene.m_xSkinNames.GetName( m_iSkinIndex );
    const std::string& xAnimation = xCutscene.m_xAnimationNames.GetName( m_iAnimationIndex );
    // If either name is empty there is no animation, and switching this attachment on or off then
    // has no effect.
    if ( !xSkin.empty() && !xAnimation.empty() )
    {
        // After a wrap the animation of the last round is still here; it is used again and just
        // told to play anew.
        if ( !m_pxAnimation )
            m_pxAnimation = std::make_unique<Mireo_Animation>( xSkin.c_str() );
        // Without a skin the object is dropped, so that OnActiveChanged needs to test for null
        // alone.
        if ( m_pxAnimation->Skin )
            m_pxAnimation->PlayPrimaryRaw( xAnimation.c_str(), MireoAnimationFlag_Loop );
        else
            m_pxAnimation.reset(); // it has been reported
    }
    Mireo_Cutscene_Attachment::Start();
}

void Mireo_Cutscene_AnimationAttachment::Stop()
{
    // This detaches the child while it still exists; freeing it first would leave the parent with
    // a dangling pointer.
    Mireo_Cutscene_Attachment::Stop();
    // While the cutscene wraps, the skin is kept for the Start that follows, which saves building
    // it again.
    if ( !m_xActor.Cutscene.IsWrapping() )
        m_pxAnimation.reset();
}

void Mireo_Cutscene_AnimationAttachment::OnActiveChanged()
{
    Mireo_Animation* const pxParent = m_xActor.GetAnimation();
    // The actor's animation is needed for detaching too, so it must outlive the Stop of its
    // attachments.
    if ( m_xMarkerName.empty() || !pxParent || !m_pxAnimation )
        return;
    if ( m_bActive )
        pxParent->AttachChildAtMarker( m_pxAnimation.get(), m_xMarkerName.c_str(), false );
    else
        pxParent->DetachChildAnimation( m_pxAnimation.get() );
}

void Mireo_Cutscene_AnimationAttachment::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    Mireo_Cutscene_Attachment::Fields( xRecord, iVersion );
    xRecord.Field( m_iSkinIndex, m_iAnimationIndex );
}

// ---- A shape ----

Mireo_Cutscene_ShapeAttachment::Mireo_Cutscene_ShapeAttachment( Mireo_Cutscene_HierarchyActor& xActor )
    : Mireo_Cutscene_Attachment( MIREO_CUTSCENE_ATTACHMENT_SHAPE, xActor )
{
}

void Mireo_Cutscene_ShapeAttachment::Start()
{
    m_xShape.SetShape( m_uShapeHashID );                             // a level's shapes may come after its cutscenes
    m_xShape.SetFlag( Mireo_ShapeInstance::FLAG_FIND_GROUND, true ); // or its shadow would lie in the air
    Mireo_Cutscene_Attachment::Start();
}

void Mireo_Cutscene_ShapeAttachment::Render()
{
    Mireo_Vector_3 xPosition;
    Mireo_Matrix_3x3 xOrientation;
    // This kind has no OnActiveChanged: being off simply means that this test stops the drawing.
    if ( !m_bActive || !GetMarkerTransform( xPosition, xOrientation ) )
        return;
    m_xShape.SetPositionAndOrientation( xPosition, xOrientation );
    m_xShape.Render();
}

void Mireo_Cutscene_ShapeAttachment::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    Mireo_Cutscene_Attachment::Fields( xRecord, iVersion );
    xRecord.Field( m_uShapeHashID );
}

// ---- Another actor ----

Mireo_Cutscene_ActorAttachment::Mireo_Cutscene_ActorAttachment( Mireo_Cutscene_HierarchyActor& xActor )
    : Mireo_Cutscene_Attachment( MIREO_CUTSCENE_ATTACHMENT_ACTOR, xActor )
{
}

void Mireo_Cutscene_ActorAttachment::Start()
{
    m_pxAttachedActor = m_xActor.Cutscene.FindActor( m_xAttachedActorName.c_str() );
    // Render writes the marker's place into the attached actor. Were that the owner, each frame
    // would add the offset again: from x = 10 with a marker at 1, it would go to 11, then 12. The
    // null makes the other methods do nothing.
    if ( !MIREO_VERIFY( m_pxAttachedActor != &m_xActor, "Actor is attached to itself" ) )
        m_pxAttachedActor = nullptr;
    Mireo_Cutscene_Attachment::Start();
}

void Mireo_Cutscene_ActorAttachment::OnActiveChanged()
{
    if ( !m_pxAttachedActor )
        return;
    // The attached actor's m_bAttached serves as a claim. A second attachment is refused and its
    // own m_bActive cleared, so switching it off later is no change and can't release the claim of
    // the first.
    if ( m_bActive && !MIREO_VERIFY( !m_pxAttachedActor->m_bAttached, "Actor is being used by 2 attachments at once" ) )
        m_bActive = false; // he stays with the first
    else
        m_pxAttachedActor->m_bAttached = m_bActive;
}

void Mireo_Cutscene_ActorAttachment::Render()
{
    // The place goes straight into the attached actor, so it is up to date before he is drawn. If
    // the marker can't be found he isn't drawn from here and stays where he was.
    if ( m_bActive && m_pxAttachedActor &&
         GetMarkerTransform( m_pxAttachedActor->m_xPosition, m_pxAttachedActor->m_xOrientation ) )
        m_pxAttachedActor->Draw();
}

void Mireo_Cutscene_ActorAttachment::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    Mireo_Cutscene_Attachment::Fields( xRecord, iVersion );
    xRecord.Text( m_xAttachedActorName );
}

// ---- An entity of the level ----

namespace
{
// Null for any other kind, and for one that is about to go.
Mireo_ClientEntity_Effect* Attachment_FindEffect( uint32_t uGuid, uint16_t usClassification )
{
    // Whatever isn't an explosion is looked up as a particle generator, so callers must have
    // narrowed the kind to these two first, as both switches below do.
    if ( usClassification == MireoEntityClass_Explosion )
        return Mireo_ClientEntity_Explosion::FindByGuid( uGuid );
    return Mireo_ClientEntity_Extended_Particle_Generator::FindByGuid( uGuid );
}

Mireo_ClientEntity_SoundController* Attachment_FindSound( uint32_t uGuid )
{
    // The cast gives null both when nothing is found and when the guid belongs to another kind of
    // entity.
    return dynamic_cast<Mireo_ClientEntity_SoundController*>( Mireo_Entity_System::FindClientEntity( uGuid ) );
}

// Nothing happens when no light has this guid, so callers needn't ask for the entity's kind first.
void Attachment_HoldLight( uint32_t uGuid, bool bHold )
{
    if ( Mireo_ClientEntity_AdvancedLight* const pxLight = Mireo_ClientEntity_AdvancedLight::Find( uGuid ) )
        pxLight->m_bIgnoresServer = bHold;
}

void Attachment_SwitchEntity( const Mireo_ServerEntity& xEntity, bool bOn )
{
    const uint32_t uGuid = xEntity.GetGuid();
    switch ( xEntity.GetClassification() )
    {
    case MireoEntityClass_OldParticleGenerator:
        MIREO_FAIL( "Serious error. Particle generators are deprecated in this version. Delete and re-export in tools" );
        break;
    case MireoEntityClass_SoundController:
        if ( Mireo_ClientEntity_SoundController* const pxSound = Attachment_FindSound( uGuid ) )
            pxSound->SetOn( bOn );
        break;
    case MireoEntityClass_AdvancedLight:
        if ( Mireo_ClientEntity_AdvancedLight* const pxLight = Mireo_ClientEntity_AdvancedLight::Find( uGuid ) )
            pxLight->SetOn( bOn );
        break;
    case MireoEntityClass_ExtendedParticleGenerator:
    case MireoEntityClass_Explosion:
        if ( Mireo_ClientEntity_Effect* const pxEffect = Attachment_FindEffect( uGuid, xEntity.GetClassification() ) )
        {
            // Clears the speed left from the last placing, or the effect would restart with it.
            pxEffect->m_xVelocity = {};
            pxEffect->Restart( bOn );
        }
        break;
    // Other kinds pass silently here; the report comes from Render, once placing fails.
    default: break;
    }
}

// False for a kind that has no place.
bool Attachment_PlaceEntity( const Mireo_ServerEntity& xEntity, const Mireo_Vector_3& xPosition,
                             const Mireo_Matrix_3x3& xOrientation, const Mireo_Vector_3& xVelocity )
{
    const uint32_t uGuid = xEntity.GetGuid();
    switch ( xEntity.GetClassification() )
    {
    case MireoEntityClass_OldParticleGenerator:
        MIREO_FAIL( "Serious error. Particle generators are deprecated. Please delete in tools and re-export" );
        // True although nothing was placed: the kind has just been reported, and false would make
        // Render report it a second time.
        return true;
    case MireoEntityClass_SoundController:
        if ( Mireo_ClientEntity_SoundController* const pxSound = Attachment_FindSound( uGuid ) )
            pxSound->SetParameters( xPosition );
        return true;
    case MireoEntityClass_AdvancedLight:
        if ( Mireo_ClientEntity_AdvancedLight* const pxLight = Mireo_ClientEntity_AdvancedLight::Find( uGuid ) )
            pxLight->SetPlacement( xPosition, xOrientation );
        return true;
    case MireoEntityClass_ExtendedParticleGenerator:
    case MireoEntityClass_Explosion:
        if ( Mireo_ClientEntity_Effect* const pxEffect = Attachment_FindEffect( uGuid, xEntity.GetClassification() ) )
        {
            pxEffect->m_xEffect.m_xPosition = xPosition;
            // The third column is the marker's z axis in the world; an unturned marker gives (0,
            // 0, 1).
            pxEffect->m_xEffect.m_xDirection = xOrientation.GetColumn( 2 );
            pxEffect->m_xVelocity = xVelocity;
            pxEffect->Refresh();
        }
        // True says that the kind can be placed, even if its client entity wasn't found this time.
        return true;
    default: return false;
    }
}
}

Mireo_Cutscene_EntityAttachment::Mireo_Cutscene_EntityAttachment( Mireo_Cutscene_HierarchyActor& xActor )
    : Mireo_Cutscene_Attachment( MIREO_CUTSCENE_ATTACHMENT_ENTITY, xActor )
{
}

void Mireo_Cutscene_EntityAttachment::Start()
{
    // Taken before the base Start, which may switch the light on and place it at once. The hold
    // lasts until Stop, also while the attachment is inactive.
    Attachment_HoldLight( m_uEntityGuid, true );
    Mireo_Cutscene_Attachment::Start();
}

void Mireo_Cutscene_EntityAttachment::Stop()
{
    Attachment_HoldLight( m_uEntityGuid, false );
    Mireo_Cutscene_Attachment::Stop();
}

void Mireo_Cutscene_EntityAttachment::OnActiveChanged()
{
    // The entity is looked up by guid at each use and no pointer is kept, so one that has gone is
    // simply skipped.
    const Mireo_ServerEntity* const pxEntity = Mireo_Entity_System::FindEntity( m_uEntityGuid );
    if ( !pxEntity )
        return;
    m_xLastPosition.reset(); // or it would seem to have leapt from where it was last
    Attachment_SwitchEntity( *pxEntity, m_bActive );
    // Puts the entity on its marker in the same call that switched it on, with no speed, as the
    // last position was just cleared. When switched off, Render returns at once.
    Render();
}

void Mireo_Cutscene_EntityAttachment::Render()
{
    constexpr float SHORTEST_FRAME = 0.0001f;
    const Mireo_ServerEntity* const pxEntity = m_bActive ? Mireo_Entity_System::FindEntity( m_uEntityGuid ) : nullptr;
    Mireo_Vector_3 xPosition;
    Mireo_Matrix_3x3 xOrientation;
    if ( !pxEntity || !GetMarkerTransform( xPosition, xOrientation ) )
        return;

    const float fSeconds = Mireo_Timers::GetFrameTime();
    // Speed is the way since the last placing over the frame's time: 0.5 units in 0.1 seconds give
    // 5 per second. It is zero at the first placing and in frames under SHORTEST_FRAME, where the
    // division would give huge or infinite values.
    const Mireo_Vector_3 xVelocity =
        m_xLastPosition && fSeconds >= SHORTEST_FRAME ? ( xPosition - *m_xLastPosition ) / fSeconds : Mireo_Vector_3{};
    m_xLastPosition = xPosition;
    // The exchange runs only after a failed placing, and nothing sets m_bReported back, so an
    // attachment reports this once in its life rather than in each frame.
    if ( !Attachment_PlaceEntity( *pxEntity, xPosition, xOrientation, xVelocity ) && !std::exchange( m_bReported, true ) )
        MIREO_FAIL( "Unexpected entity type for attachment.\nCutscene %s.\nAttachment %s", m_xActor.Cutscene.CutsceneName.c_str(),
                    m_xName.c_str() );
}

void Mireo_Cutscene_EntityAttachment::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    Mireo_Cutscene_Attachment::Fields( xRecord, iVersion );
    xRecord.Field( m_uEntityGuid );
}

// ---- A glow ----

Mireo_Cutscene_CoronaAttachment::Mireo_Cutscene_CoronaAttachment( Mireo_Cutscene_HierarchyActor& xActor )
    : Mireo_Cutscene_Attachment( MIREO_CUTSCENE_ATTACHMENT_CORONA, xActor )
{
}

// Defined here because the header only declares Mireo_AnimationAttachment_Corona, and the
// unique_ptr needs the full type to delete it.
Mireo_Cutscene_CoronaAttachment::~Mireo_Cutscene_CoronaAttachment() = default;

void Mireo_Cutscene_CoronaAttachment::OnActiveChanged()
{
    // Carrier and sprite are dropped at each change, on or off, so that Shine starts from nothing.
    // The carrier goes first, as it was made with the sprite's handle.
    m_pxCorona.reset(); // it leaves the actor's animation
    Mireo_GlowSprite_System::Release( m_iGlowSprite );
    Mireo_Animation* const pxParent = m_xActor.GetAnimation();
    if ( m_bActive && pxParent && m_iTextureID != MIREO_TEXTURE_NONE )
        Shine( *pxParent );
}

void Mireo_Cutscene_CoronaAttachment::Shine( Mireo_Animation& xParent )
{
    m_iGlowSprite = Mireo_GlowSprite_System::Create();
    // There may be no sprite for the handle; then no carrier is made, and the handle goes to
    // Release at the next change.
    Mireo_GlowSprite* const pxSprite = Mireo_GlowSprite_System::GetGlowSprite( m_iGlowSprite );
    if ( !pxSprite )
        return;
    pxSprite->m_fSize = m_fRadius;
    pxSprite->m_iTextureID = m_iTextureID;
    pxSprite->m_fRed = m_fRed;
    pxSprite->m_fGreen = m_fGreen;
    pxSprite->m_fBlue = m_fBlue;
    // The record's flags and the sprite's are separate sets, so the bit is translated rather than
    // copied; other bits of m_uSpriteFlags have no effect here.
    pxSprite->m_uFlags = Mireo_GlowSprite::FLAG_WAITS_FOR_POSITION | Mireo_GlowSprite::FLAG_NO_DISTANCE_LIMIT |
                         ( m_uSpriteFlags & SPRITE_DIRECTIONAL ? Mireo_GlowSprite::FLAG_DIRECTIONAL : 0 );

    // Sprite and carrier stay this attachment's own. Without the marker it is never placed, and so never seen.
    m_pxCorona = std::make_unique<Mireo_AnimationAttachment_Corona>( m_iGlowSprite, false );
    m_pxCorona->AttachToMarkerByName( &xParent, m_xMarkerName.c_str(), false );
}

void Mireo_Cutscene_CoronaAttachment::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    Mireo_Cutscene_Attachment::Fields( xRecord, iVersion );
    xRecord.Field( m_fRed, m_fGreen, m_fBlue, m_fRadius, m_uSpriteFlags, m_iTextureIndex );
    // The record holds the file's index, and the program's own id is worked out from it on
    // reading. Writing leaves both alone, so whoever changes the texture in code has to set both.
    if ( xRecord.IsReading() && m_iTextureIndex != MIREO_TEXTURE_NONE )
        m_iTextureID = Mireo_TextureManagement::ConvertTextureIndex( m_iTextureIndex );
}
