#pragma once

// A character or prop with a skin: it plays animations, which walk as fast as its track, and carries attachments.

#include "Cutscene/Mireo_Cutscene_Actor.h"
#include "Cutscene/Mireo_NameList.h"

class Mireo_Animation;
class Mireo_Cutscene_Attachment;
enum Mireo_Cutscene_AttachmentType : int32_t;

class Mireo_Cutscene_HierarchyActor final : public Mireo_Cutscene_Actor
{
public:
    static constexpr uint32_t FLAG_TILTED_PARENT = 0x1; // no shadow, for it may lean as its track does

    explicit Mireo_Cutscene_HierarchyActor( Mireo_Cutscene& xCutscene );
    ~Mireo_Cutscene_HierarchyActor() override;

    void ReleaseNames() override;
    void LoadResources() override;
    void LoadAnimation( int iAnimationIndex ); // nothing when it is there already

    // ---- Frame

    void Start() override;
    void StartAttachments() override;
    void Stop() override;
    void Draw() override;

    // ---- Animations: iAnimation is an index of the cutscene's names, fTime when it was to start, at the cutscene's time or
    // earlier; it starts just then, whatever the steps of the frames. Nothing happens while the actor has no skin.

    void PlayPrimaryByHash( uint32_t uHash, float fTime, uint32_t uFlags, float fTweenDuration ); // one that no list names
    void PlayPrimaryByIndex( int iAnimation, float fTime, uint32_t uFlags, float fTweenDuration );
    void PlayPrimaryRangeByIndex( int iAnimation, float fTime, float fStart, float fEnd, uint32_t uFlags, float fTweenDuration );
    int AddAnimationByIndex( int iAnimation, float fTime, uint32_t uFlags, float fWeight, float fTweenDuration,
                             bool bAutoRemove ); // MIREO_INVALID_HANDLE when there is no room
    int AddAnimationRangeByIndex( int iAnimation, float fTime, float fStart, float fEnd, uint32_t uFlags, float fWeight,
                                  float fTweenDuration, bool bAutoRemove );
    void RemoveAnimation( int iHandle );

    // ---- Attachments

    Mireo_Cutscene_Attachment* AddAttachment( Mireo_Cutscene_AttachmentType eType ); // null, with a report, for an unknown type
    void SetAttachmentActive( int iAttachmentID, bool bActive );                     // the first with this id

    // ---- Questions

    Mireo_Cutscene_HierarchyActor* AsHierarchyActor() override { return this; }
    Mireo_Vector_3 GetPosition() const override;                          // of its root bone
    Mireo_Animation* GetAnimation() const { return m_pxAnimation.get(); } // only between Start and Stop; null without a skin
    const std::string& GetSkinName() const;

    void Fields( Mireo_RecordCursor& xRecord, int iVersion ) override;

    int m_iSkinIndex = MIREO_NO_NAME;      // of the cutscene's skin names
    int m_iAnimationIndex = MIREO_NO_NAME; // what it plays from the start
    uint32_t m_uStartFlags = 0;            // how (MireoAnimationFlag)
    float m_fStartDelay = 0.0f;
    uint32_t m_uActorFlags = 0;
    uint32_t m_uNumberOfAttachments = 0; // as a file announces them
    std::vector<std::unique_ptr<Mireo_Cutscene_Attachment>> m_apxAttachments;

private:
    const char* GetPlayableName( int iAnimation, float fTime ) const; // null when it can't play
    void ReadNames( Mireo_RecordCursor& xRecord, int iVersion );      // of an older file

    std::unique_ptr<Mireo_Animation> m_pxAnimation;
    float m_fLastAnimTimer = 0.0f; // the cutscene's time when the animation was last advanced
    bool m_bAnimationStarted = false;
};
