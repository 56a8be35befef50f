#pragma once

// The single actions on a cutscene's time line, which owns them. Each fires once when its time has come, is updated from then on,
// and is stopped with the cutscene. Those of one update fire in the order of their slots.

#include "Animation/Mireo_AnimationStatus.h"
#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"
#include "Cutscene/Mireo_NameList.h"
#include "Entity/Mireo_StaticMessage_System.h"
#include "SpecialFX/Mireo_Beam_System.h"

#include <memory>

class Mireo_Cutscene;
class Mireo_Cutscene_Actor;
class Mireo_Cutscene_HierarchyActor;

enum Mireo_CutsceneEventType : int32_t
{
    MCET_Animation,
    MCET_TimeScale,
    MCET_FieldOfView,
    MCET_TimedAnimation,
    MCET_StaticMessage,
    MCET_LoopBack,
    MCET_ActivateAttachment,
    MCET_DeactivateAttachment,
    MCET_NextSubtitle,
    MCET_Beam,
    MCET_Fade
};

class Mireo_Cutscene_Event
{
public:
    // Null, with a report, for an unknown type. To add one to a cutscene: Mireo_Cutscene::AddEvent.
    static std::unique_ptr<Mireo_Cutscene_Event> Create( Mireo_CutsceneEventType eType, Mireo_Cutscene& xCutscene );

    Mireo_Cutscene_Event( Mireo_CutsceneEventType eType, Mireo_Cutscene& xCutscene ) : m_eType( eType ), m_xCutscene( xCutscene )
    {
    }
    Mireo_Cutscene_Event( const Mireo_Cutscene_Event& ) = delete;
    virtual ~Mireo_Cutscene_Event() = default;

    // For tools: gives its names and blocks back; loads the files of its animation.
    virtual void ReleaseNames() {}
    virtual void LoadResources() {}

    // ---- Frame

    virtual void Reset(); // with each start of the cutscene: it is to fire at its own time
    virtual void Fire() = 0;
    virtual void Update() {}
    virtual void Stop() {}

    // ---- Record

    void SetTarget( const char* szActorName ); // empty for none; the actor must be there already
    virtual void Fields( Mireo_RecordCursor& xRecord, int iVersion );

    const Mireo_CutsceneEventType m_eType;
    Mireo_Cutscene& m_xCutscene;
    float m_fTime = 0.0f; // seconds from the cutscene's start
    Mireo_Cutscene_Actor* m_pxTargetActor = nullptr;
    std::string m_xTargetActorName;
    int32_t m_iToolsValue = -1;

    bool m_bFired = false;
    float m_fTriggerTime = 0.0f; // its time, or a later one that a loop-back has given it

protected:
    Mireo_Cutscene_HierarchyActor* GetTargetCharacter() const; // null without one; another kind of actor is reported
};

class Mireo_Cutscene_AnimationEvent : public Mireo_Cutscene_Event
{
public:
    static constexpr uint32_t FLAG_RANGE = 0x80000000; // plays from start to end, once

    using Mireo_Cutscene_Event::Mireo_Cutscene_Event;

    void ReleaseNames() override;
    void LoadResources() override;
    void Reset() override;
    void Fire() override;
    void Fields( Mireo_RecordCursor& xRecord, int iVersion ) override;

    int m_iAnimationIndex = MIREO_NO_NAME; // of the cutscene's animation names
    uint32_t m_uPlayFlags = MireoAnimationFlag_Loop;
    float m_fTweenDuration = 0.2f;
    float m_fStart = 0.0f; // fractions of the animation
    float m_fEnd = 0.0f;

protected:
    bool IsRange() const { return m_uPlayFlags & FLAG_RANGE; }
    uint32_t GetRangeFlags() const { return m_uPlayFlags & ~( FLAG_RANGE | MireoAnimationFlag_Loop ); }

private:
    void ReadNames( Mireo_RecordCursor& xRecord, int iVersion );
};

// An animation beside the primary, for a while.
class Mireo_Cutscene_TimedAnimationEvent final : public Mireo_Cutscene_AnimationEvent
{
public:
    using Mireo_Cutscene_AnimationEvent::Mireo_Cutscene_AnimationEvent;

    void Reset() override;
    void Fire() override;
    void Update() override;
    void Stop() override;
    void Fields( Mireo_RecordCursor& xRecord, int iVersion ) override;

    float m_fWeight = 1.0f;
    float m_fDuration = 0.0f; // 0: until the animation ends

private:
    int m_iHandle = MIREO_INVALID_HANDLE;
};

class Mireo_Cutscene_TimeScaleEvent final : public Mireo_Cutscene_Event
{
public:
    using Mireo_Cutscene_Event::Mireo_Cutscene_Event;

    void Fire() override;
    void Fields( Mireo_RecordCursor& xRecord, int iVersion ) override;
    float GetScale() const; // as it is applied

    float m_fTimeScale = 1.0f;
};

class Mireo_Cutscene_FieldOfViewEvent final : public Mireo_Cutscene_Event
{
public:
    using Mireo_Cutscene_Event::Mireo_Cutscene_Event;

    void Fire() override;
    void Update() override;
    void Fields( Mireo_RecordCursor& xRecord, int iVersion ) override;

    float m_fDuration = 0.0f;
    float m_fFieldOfView = 75.0f; // degrees

private:
    float m_fStartFieldOfView = 0.0f;
    bool m_bDone = false;
};

class Mireo_Cutscene_StaticMessageEvent final : public Mireo_Cutscene_Event
{
public:
    using Mireo_Cutscene_Event::Mireo_Cutscene_Event;

    void ReleaseNames() override;
    void Fire() override;
    void Fields( Mireo_RecordCursor& xRecord, int iVersion ) override;

    uint16_t m_usBlock = MIREO_STATICMESSAGE_EMPTYBLOCK;
};

// Has the events of its actor that lie within the loop fire again, and again, until the cutscene stops.
class Mireo_Cutscene_LoopBackEvent final : public Mireo_Cutscene_Event
{
public:
    static constexpr int NO_TARGET_EVENT = -1;

    using Mireo_Cutscene_Event::Mireo_Cutscene_Event;

    void Reset() override;
    void Fire() override;
    void Fields( Mireo_RecordCursor& xRecord, int iVersion ) override;

    float m_fLoopLength = 0.0f;
    int m_iTargetEvent = NO_TARGET_EVENT; // the slot of the event where the loop starts, in place of its length
};

// Switches an attachment of its actor on or off, as its type says.
class Mireo_Cutscene_AttachmentEvent final : public Mireo_Cutscene_Event
{
public:
    using Mireo_Cutscene_Event::Mireo_Cutscene_Event;

    void Fire() override;
    void Fields( Mireo_RecordCursor& xRecord, int iVersion ) override;

    int m_iAttachmentID = 0; // 0 for none
};

class Mireo_Cutscene_SubtitleEvent final : public Mireo_Cutscene_Event
{
public:
    using Mireo_Cutscene_Event::Mireo_Cutscene_Event;

    void Fire() override;
};

class Mireo_Cutscene_BeamEvent final : public Mireo_Cutscene_Event
{
public:
    using Mireo_Cutscene_Event::Mireo_Cutscene_Event;

    void Fire() override;
    void Update() override;
    void Stop() override;
    void Fields( Mireo_RecordCursor& xRecord, int iVersion ) override;

    Mireo_Vector_3 m_xStart = {};
    Mireo_Vector_3 m_xEnd = {};
    Mireo_BeamTemplate m_xTemplate = {};
    float m_fDuration = 1.0f; // seconds; without one there is no beam

private:
    uint32_t m_uBeamID = MIREO_NO_BEAM;
    float m_fLastUpdate = 0.0f;
};

class Mireo_Cutscene_FadeEvent final : public Mireo_Cutscene_Event
{
public:
    static constexpr uint32_t FLAG_TO_COLOUR = 0x1; // else from it
    static constexpr uint32_t FLAG_ENDS_WITH_CUTSCENE = 0x2;

    using Mireo_Cutscene_Event::Mireo_Cutscene_Event;

    void Fire() override;
    void Stop() override;
    void Fields( Mireo_RecordCursor& xRecord, int iVersion ) override;

    float m_fRed = 0.0f, m_fGreen = 0.0f, m_fBlue = 0.0f; // 0 to 1
    float m_fDuration = 1.0f;
    uint32_t m_uFadeFlags = FLAG_TO_COLOUR;
};
