#pragma once

// One moving participant of a cutscene, which owns it: the camera, what the camera looks at, a shape, or a character
// (Mireo_Cutscene_Actor_Hierarchy.h). It follows its tracks one after the other.

#include "Core/Mireo_Types.h"
#include "Cutscene/Mireo_Cutscene_Track.h"
#include "Shapes/Mireo_ShapeInstance.h"

#include <memory>

class Mireo_Cutscene;
class Mireo_Cutscene_HierarchyActor;
class Mireo_RecordCursor;

enum Mireo_Cutscene_ActorType : int32_t
{
    MIREO_CUTSCENE_ACTOR_CAMERA,
    MIREO_CUTSCENE_ACTOR_TARGET,
    MIREO_CUTSCENE_ACTOR_HIERARCHY,
    MIREO_CUTSCENE_ACTOR_SHAPE
};

// By itself the target of the camera: a point that moves.
class Mireo_Cutscene_Actor
{
public:
    // Null, with a report, for an unknown type. To add one to a cutscene: Mireo_Cutscene::AddActor.
    static std::unique_ptr<Mireo_Cutscene_Actor> Create( Mireo_Cutscene_ActorType eType, Mireo_Cutscene& xCutscene );

    Mireo_Cutscene_Actor( Mireo_Cutscene_ActorType eType, Mireo_Cutscene& xCutscene ) : m_eType( eType ), Cutscene( xCutscene ) {}
    Mireo_Cutscene_Actor( const Mireo_Cutscene_Actor& ) = delete;
    virtual ~Mireo_Cutscene_Actor() = default;

    // For tools: gives its names in the cutscene's lists back; loads the files of its skin and animations.
    virtual void ReleaseNames() {}
    virtual void LoadResources() {}

    // ---- Frame

    virtual void Start();
    virtual void StartAttachments() {} // after every actor has started
    virtual void Stop() {}
    virtual void Update(); // to the cutscene's time
    void Render();         // unless it is hidden or attached, or has no track that places it
    virtual void Draw() {} // at its position, for whoever holds it too

    // ---- Questions

    virtual Mireo_Cutscene_HierarchyActor* AsHierarchyActor() { return nullptr; }
    virtual Mireo_Vector_3 GetPosition() const { return m_xPosition; }
    virtual uint32_t GetDefaultTrackFlags() const { return 0; } // of tracks in older files
    Mireo_Vector_3 GetStartPoint() const;                       // reports one without a track
    float GetEndTime() const;
    const Mireo_Cutscene_Track* GetCurrentTrack() const; // null without tracks

    // ---- Record

    virtual void Fields( Mireo_RecordCursor& xRecord, int iVersion );

    const Mireo_Cutscene_ActorType m_eType;
    Mireo_Cutscene& Cutscene;
    std::string ActorName; // found ignoring case
    uint32_t m_uGuid = MIREO_GUID_UNREGISTERED;
    std::vector<Mireo_Cutscene_Track> m_axTracks; // in the order of their times

    Mireo_Vector_3 m_xPosition = {}; // from the first update after a start
    Mireo_Matrix_3x3 m_xOrientation = MIREO_IDENTITY_3X3;
    bool m_bAttached = false; // it doesn't draw itself: that is left to whoever holds it. Every start clears this.
    bool m_bHidden = false;   // for whoever plays the cutscene

protected:
    virtual void UpdateOrientation();
    Mireo_Matrix_3x3 GetTrackOrientation() const;

private:
    const Mireo_Cutscene_Track* GetNextTrack() const;

    int m_iCurrentTrack = 0;
};

// Moves camera 0, and keeps it on the cutscene's target if there is one.
class Mireo_Cutscene_CameraActor final : public Mireo_Cutscene_Actor
{
public:
    explicit Mireo_Cutscene_CameraActor( Mireo_Cutscene& xCutscene );

    void Start() override;
    void Update() override;
    uint32_t GetDefaultTrackFlags() const override { return MIREO_CUTSCENE_TRACK_PITCH; }

private:
    void UpdateOrientation() override;

    const Mireo_Cutscene_Actor* m_pxTarget = nullptr;
};

class Mireo_Cutscene_ShapeActor final : public Mireo_Cutscene_Actor
{
public:
    static constexpr uint32_t FLAG_NO_SHADOW = 0x1;

    explicit Mireo_Cutscene_ShapeActor( Mireo_Cutscene& xCutscene );

    void Start() override;
    void Draw() override;
    void Fields( Mireo_RecordCursor& xRecord, int iVersion ) override;

    uint32_t m_uShapeHashID = 0;
    uint32_t m_uShapeFlags = 0;

private:
    Mireo_ShapeInstance m_xShape;
};
