#pragma once

// A player's body as every machine shows it. To the client human it adds what only players replicate, the bend of the upper body
// towards the aim, and wall hugging. A local player's body takes pitch and heading straight from his Tovak_PlayerEntity, and
// tells that of hits. Each setter with a time ignores what is older than the last that it took.

#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Entity/Player/Tovak_Player_Types.h"
#include "Entity/Tovak_TimeStamped.h"

class Tovak_PlayerEntity;

class Tovak_ClientEntity_Player final : public Tovak_ClientEntity_Human
{
public:
    // The low place that he is in: see Tovak_ServerEntity_Event_CameraVolume.
    struct CameraVolume
    {
        Mireo_Vector_3 m_xViewVector = {};
        float m_fHeight = 0.0f;
    };

    // What is simply taken over from an update.
    struct Status
    {
        TovakWallHug m_eWallHug = TovakWallHug_None;
        Tovak_MultiplayerPlayerState m_eMultiplayerState = TovakPlayer_Limbo;
        float m_fConcealment = 0.0f; // 0: fully seen
        float m_fSpeed = 0.0f;       // that he wants
        std::optional<CameraVolume> m_xCameraVolume;
        bool m_bSpawnProtected = false;
        bool m_bLimitedTurn = false;
        bool m_bHudIcon = false;
        bool m_bHudIconBlinks = false;
    };

    // ---- Life ----

    static Tovak_ClientEntity_Player* CreateFromMessage( const Mireo_Message* pxMessage ); // null for a bad one
    Tovak_ClientEntity_Player();
    ~Tovak_ClientEntity_Player() override;

    static inline Mireo_HashedList<Tovak_ClientEntity_Player, 8> s_xPlayerList;
    static Tovak_ClientEntity_Player* FindByGuid( uint32_t uGuid ) { return s_xPlayerList.FindObject( uGuid ); }

    // ---- Prediction. Meanwhile he has a block that moves by itself, and is shown where that is. ----

    Mireo_Dynamic_Object* BeginPrediction(); // or goes on with it; null when there is no block to be had
    void ShowPrediction( float fSeconds );   // until the next step
    void EndPrediction();
    bool HasOwnDynamics() const override { return m_xPrediction.has_value(); }

    // ---- Frame ----

    void SetFacingFromCamera( const Mireo_Matrix_3x3& xCameraOrientation ); // for this frame, ahead of the server
    void Render() override;

    // ---- Events ----

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void OnDamage( const Tovak_ImpactData& xImpact ) override;

    void Teleport( Mireo_Vector_3 xPosition, Mireo_Matrix_3x3 xOrientation );
    void SetStatus( const Status& xStatus, float fTime );
    void SetPitch( float fPitch, bool bFirstPerson, float fTime );

    // ---- Questions ----

    Tovak_PlayerEntity* GetLocalPlayer() const; // null when he plays on another machine

    bool IsRootedByAnimation() const; // he lies down, gets up from lying, or throws
    bool IsPlayer() const override { return true; }
    bool IsSolidWhereShown() const override;
    bool IsHoldingAnim() const override { return false; }
    bool IsFirstPerson() const override { return m_bFirstPerson; }
    bool IsWeaponRaised() const override;
    bool IsRockRaised() const override;
    float GetSpeed() const override { return GetStatus().m_fSpeed; }
    bool GetAimPoint( Mireo_Vector_3& xPoint ) const override;

    const Status& GetStatus() const { return m_xStatus.Get(); }
    TovakWallHug GetWallHugState() const { return GetStatus().m_eWallHug; }
    float GetSpawnProtectionIndicator() const { return GetStatus().m_bSpawnProtected ? 1.0f : 0.0f; }
    bool GetCameraVolume( Mireo_Vector_3& xViewVector, float& fHeight ) const;
    float GetViewPitch() const override { return m_fAppliedPitch; }
    float GetRenderShade() const { return m_fRenderShade; } // 0 to 1: how brightly he sees his own body

protected:
    bool PlayWallHugAnim() override;
    void UpdateHeadLook( bool bRelax ) override { UpdateAimBend( bRelax ); }

private:
    struct PitchSample
    {
        float m_fPitch = 0.0f;
        float m_fTime = 0.0f; // of the network clock; 0: there is none
    };

    struct Prediction
    {
        Mireo_Vector_3 m_xPosition, m_xVelocity;
        float m_fArrivalTime; // there, by the network clock
    };

    Mireo_Dynamic_Object* CreatePlayersBlock( MIREO_DYNAMIC_BLOCK_TYPE eType );
    void FollowPrediction();
    void OnUpdateMessage( const Mireo_Message& xMessage );
    Mireo_Vector_3 CalmTremble( const Mireo_Vector_3& xPlace );
    void UpdateAimBend( bool bRelax );
    float GetReplicatedPitch() const;

    Tovak_TimeStamped<Status> m_xStatus;
    std::optional<Prediction> m_xPrediction;
    float m_fRenderShade = 1.0f;

    Mireo_Vector_3 m_xLastStep = {}; // from where he was shown to where an update or his own step put him
    int m_iTurnsBack = 0;            // one after the other

    bool m_bFirstPerson = false;
    PitchSample m_xLatestPitch;
    PitchSample m_xPreviousPitch;
    float m_fPitchArrivalTime = 0.0f; // of the game clock
    float m_fAppliedPitch = 0.0f;
    float m_fBodyPitch = 0.0f; // the share of it that the upper body took in the last frame
};
