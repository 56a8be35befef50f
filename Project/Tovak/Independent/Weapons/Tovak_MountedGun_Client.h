#pragma once

// What is seen and heard of a gun on a mount. It carries the last two angles that it was told on in time, and shows them by
// running two animations of its owner to the matching places; two loops sound as loud as it turns fast. Angles are radians.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"

class Mireo_Animation;

class Tovak_MountedGun_Client
{
public:
    struct Sounds
    {
        int m_iElevationSoundID = 0; // 0: none
        int m_iTurnSoundID = 0;
        float m_fOuterRange = -1.0f;
        float m_fInnerRange = -1.0f;
        float m_fVolume = 0.0f;
        float m_fLowestPitch = 1.0f;
        float m_fHighestPitch = 1.0f;
        float m_fHighestTurnRate = 0.2f; // a second: so fast, a loop has its full volume and highest pitch
        float m_fHighestElevationRate = 0.2f;
    };

    // One that turns a full circle goes from 0 to 360 degrees; any other 90 to either side.
    explicit Tovak_MountedGun_Client( bool bFullCircle = true );
    Tovak_MountedGun_Client( const Tovak_MountedGun_Client& ) = delete;
    ~Tovak_MountedGun_Client() { StopSounds(); }

    void Reset();                                                     // the owner's animation is a new one
    void SetAngles( float fRotation, float fElevation, float fTime ); // an older sample is ignored

    // Every frame. An animation may be MIREO_HASH_ID_UNSET.
    void UpdateAnimations( Mireo_Animation& xBody, uint32_t uTurnAnim, uint32_t uElevationAnim );

    void StartSounds( const Mireo_Vector_3& xPosition, const Sounds& xSounds );
    void SetSoundPosition( const Mireo_Vector_3& xPosition ) const;
    void PauseSounds() const;
    void ResumeSounds() const;
    void StopSounds();

    float GetRotation() const;
    float GetElevation() const;

private:
    struct Axis
    {
        void Scrub( Mireo_Animation& xBody, uint32_t uAnim, float fTo );

        float m_fAngle = 0.0f;
        float m_fChange = 0.0f; // since the sample before
        float m_fBlend = 0.5f;  // where its animation was last sent: 0 to 1
        int m_iAnimation = MIREO_INVALID_HANDLE;
        int m_iSound = MIREO_INVALID_HANDLE;
    };

    float Extrapolate( const Axis& xAxis ) const;
    float ChooseTurnBlend();
    void SoundTheRate( const Axis& xAxis, float fHighestRate ) const;
    template <class Use> void ForEachSound( Use&& fnUse ) const;

    const bool m_bFullCircle;
    Axis m_xTurn;
    Axis m_xElevation;
    Sounds m_xSounds;

    // Seconds.
    float m_fSampleTime = 0.0f; // the server's
    float m_fSampleGap = 0.0f;
    float m_fReceiveTime = 0.0f; // of the game clock
};
