#pragma once

// What hangs on a marker of a cutscene's character, which owns it: an animated skin, a shape, another actor, an entity of the
// level or a glow. Switched on, it is placed in each frame after its actor has been posed.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"
#include "Cutscene/Mireo_NameList.h"
#include "Shapes/Mireo_ShapeInstance.h"

#include <memory>
#include <optional>

class Mireo_Animation;
class Mireo_AnimationAttachment_Corona;
class Mireo_Cutscene_Actor;
class Mireo_Cutscene_HierarchyActor;
class Mireo_RecordCursor;

enum Mireo_Cutscene_AttachmentType : int32_t
{
    MIREO_CUTSCENE_ATTACHMENT_ANIMATION,
    MIREO_CUTSCENE_ATTACHMENT_SHAPE,
    MIREO_CUTSCENE_ATTACHMENT_ACTOR,
    MIREO_CUTSCENE_ATTACHMENT_ENTITY,
    MIREO_CUTSCENE_ATTACHMENT_CORONA
};

class Mireo_Cutscene_Attachment
{
public:
    static constexpr uint32_t FLAG_ACTIVE_FROM_START = 0x1;

    // Null, with a report, for an unknown type. To add one to an actor: Mireo_Cutscene_HierarchyActor::AddAttachment.
    static std::unique_ptr<Mireo_Cutscene_Attachment> Create( Mireo_Cutscene_AttachmentType eType,
                                                              Mireo_Cutscene_HierarchyActor& xActor );

    Mireo_Cutscene_Attachment( Mireo_Cutscene_AttachmentType eType, Mireo_Cutscene_HierarchyActor& xActor )
        : m_eType( eType ), m_xActor( xActor )
    {
    }
    Mireo_Cutscene_Attachment( const Mireo_Cutscene_Attachment& ) = delete;
    virtual ~Mireo_Cutscene_Attachment() = default;

    virtual void ReleaseNames() {}

    // ---- Frame

    virtual void Start();
    virtual void Stop();
    virtual void Render() {}
    void SetActive( bool bActive );

    // ---- Record

    virtual void Fields( Mireo_RecordCursor& xRecord, int iVersion );

    const Mireo_Cutscene_AttachmentType m_eType;
    Mireo_Cutscene_HierarchyActor& m_xActor;
    std::string m_xMarkerName;   // of the actor's skin
    std::string m_xName;         // for reports
    int32_t m_iAttachmentID = 0; // by which events name it
    uint32_t m_uFlags = FLAG_ACTIVE_FROM_START;

protected:
    virtual void OnActiveChanged() {}

    // In the world; false while the actor isn't posed, and without such a marker.
    bool GetMarkerTransform( Mireo_Vector_3& xPosition, Mireo_Matrix_3x3& xOrientation ) const;

    bool m_bActive = false;
};

class Mireo_Cutscene_AnimationAttachment final : public Mireo_Cutscene_Attachment
{
public:
    explicit Mireo_Cutscene_AnimationAttachment( Mireo_Cutscene_HierarchyActor& xActor );
    ~Mireo_Cutscene_AnimationAttachment() override;

    void ReleaseNames() override;
    void Start() override;
    void Stop() override;
    void Fields( Mireo_RecordCursor& xRecord, int iVersion ) override;

    int m_iSkinIndex = MIREO_NO_NAME; // of the cutscene's names
    int m_iAnimationIndex = MIREO_NO_NAME;

private:
    void OnActiveChanged() override;

    std::unique_ptr<Mireo_Animation> m_pxAnimation;
};

class Mireo_Cutscene_ShapeAttachment final : public Mireo_Cutscene_Attachment
{
public:
    explicit Mireo_Cutscene_ShapeAttachment( Mireo_Cutscene_HierarchyActor& xActor );

    void Start() override;
    void Render() override;
    void Fields( Mireo_RecordCursor& xRecord, int iVersion ) override;

    uint32_t m_uShapeHashID = 0;

private:
    Mireo_ShapeInstance m_xShape;
};

class Mireo_Cutscene_ActorAttachment final : public Mireo_Cutscene_Attachment
{
public:
    explicit Mireo_Cutscene_ActorAttachment( Mireo_Cutscene_HierarchyActor& xActor );

    void Start() override;
    void Render() override;
    void Fields( Mireo_RecordCursor& xRecord, int iVersion ) override;

    std::string m_xAttachedActorName;

private:
    void OnActiveChanged() override;

    Mireo_Cutscene_Actor* m_pxAttachedActor = nullptr;
};

// An entity of the level: a sound, a light, or an effect.
class Mireo_Cutscene_EntityAttachment final : public Mireo_Cutscene_Attachment
{
public:
    explicit Mireo_Cutscene_EntityAttachment( Mireo_Cutscene_HierarchyActor& xActor );

    void Start() override;
    void Stop() override;
    void Render() override;
    void Fields( Mireo_RecordCursor& xRecord, int iVersion ) override;

    uint32_t m_uEntityGuid = MIREO_GUID_UNREGISTERED;

private:
    void OnActiveChanged() override;

    std::optional<Mireo_Vector_3> m_xLastPosition;
    bool m_bReported = false;
};

class Mireo_Cutscene_CoronaAttachment final : public Mireo_Cutscene_Attachment
{
public:
    static constexpr uint32_t SPRITE_DIRECTIONAL = 0x1; // it shines along the marker

    explicit Mireo_Cutscene_CoronaAttachment( Mireo_Cutscene_HierarchyActor& xActor );
    ~Mireo_Cutscene_CoronaAttachment() override;

    void Fields( Mireo_RecordCursor& xRecord, int iVersion ) override;

    float m_fRed = 0.5f, m_fGreen = 0.5f, m_fBlue = 0.5f;
    float m_fRadius = 0.25f;
    uint32_t m_uSpriteFlags = SPRITE_DIRECTIONAL;
    int m_iTextureIndex = MIREO_TEXTURE_NONE; // as the file counts its textures
    int m_iTextureID = MIREO_TEXTURE_NONE;    // the same one, as the program does

private:
    void OnActiveChanged() override;
    void Shine( Mireo_Animation& xParent );

    int m_iGlowSprite = MIREO_INVALID_HANDLE;
    std::unique_ptr<Mireo_AnimationAttachment_Corona> m_pxCorona;
};
