#pragma once

// The animations of all humans: a constant row for each state, which names the animation and says what it serves. Characters ask
// here which state fits what they do and hold, and how it is played. Selection needs BuildLookupTables; nothing else does.
// A state that is no row is reported, and gives false, 0 or TOVAK_ANIM_NULL. TOVAK_ANIM_NULL itself gives the same in silence,
// except where it says "strict".

#include "Animation/Tovak_AnimFlags.h"
#include "Animation/Tovak_AnimStates.h"
#include "Animation/Tovak_Vehicle_Type.h"
#include "Core/Mireo_HashID.h"

#include <cstdint>
#include <span>

struct Tovak_Animation_Table_Entry
{
    Tovak_AnimState m_eState;
    const char* m_szName;
    Tovak_AnimType m_eType;
    uint32_t m_uFlags;
    Tovak_Vehicle_Type m_eVehicleType = TOVAK_VEHICLE_NULL;
    uint32_t m_uNameHash = Mireo_CalculateHashID( m_szName );
};

class Tovak_Animation_Table
{
public:
    static std::span<const Tovak_Animation_Table_Entry, TOVAK_NUM_ANIMS> GetRows(); // by state
    static constexpr bool IsHumanAnim( int iState ) { return iState >= 0 && iState < TOVAK_NUM_ANIMS; }

    // Rows
    static uint32_t GetAnimHash( int iState );
    static int GetAnimFromHash( uint32_t uHash ); // the first of the states that share a name
    static const char* GetAnimName( int iState ); // never null
    static uint32_t GetAnimFlags( int iState );   // strict
    static bool IsAnimOfType( int iState, int iAnimType );

    // Kinds. Each counts the special rows of its kind too.
    static bool IsSecondaryAnim( int iState );
    static bool IsRestAnim( int iState );
    static bool IsSecondaryRestAnim( int iState );
    static bool IsFidgetAnim( int iState );
    static bool IsMovementAnim( int iState );
    static bool IsPivotAnim( int iState );
    static bool IsReloadAnim( int iState );
    static bool IsAimAnim( int iState );
    static bool IsHipAimAnim( int iState );
    static bool IsFireAnim( int iState );
    static bool IsCoverToFireAnim( int iState );
    static bool IsDeathAnim( int iState );
    static bool IsFlinchAnim( int iState );
    static bool IsSlingAnim( int iState );
    static bool IsUnslingAnim( int iState );
    static bool IsDiscardAnim( int iState );
    static bool IsMoveWeaponAnim( int iState );
    static bool IsVehicleTransferAnim( int iState );
    static bool IsVehicleEnterAnim( int iState );
    static bool IsVehicleLeaveAnim( int iState );

    // These take any number.
    static bool IsRunAnim( int iState ); // but not backwards
    static bool IsCorpseAnim( int iState );
    static bool IsWoundedAnim( int iState );
    static bool IsWoundedFallAnim( int iState );
    static bool IsWoundedLoopAnim( int iState );
    static bool IsPostureChangeAnim( int iState );

    // Playing
    static bool IsAnimLooped( int iState );          // strict
    static bool IsAnimToPlayHeldAtEnd( int iState ); // strict
    static float GetPostureSpeedScale( int iPosture );
    static bool ArePosturesDisjoint( int iState, int iOtherState ); // strict
    static bool IsReverseDirection( int iState, uint32_t uRequestFlags );
    // Some gaits bend the trunk so far that what is played over them must be taken from the crouched posture.
    static bool UsesCrouchedSecondaryPosture( int iPrimaryState, int iSecondaryType, bool bPlayer );

    // Selection (Tovak_Animation_Table_Selection.cpp)
    static void BuildLookupTables(); // the first time only
    // Of the request's flags these count: secondary, the directions, in and out, head shot, and rock (he throws one, whatever
    // he holds).
    static int SelectHumanAnim( int iAnimType, int iPosture, int iItemType, uint32_t uRequestFlags );
    // Of the request's flags these count: player and forward.
    static int GetFlinchAnim( int iPosture, int iItemType, uint32_t uRequestFlags, int iBone, bool bAiming, bool bRifleAtTheRun,
                              bool bPanWithRock );
    static int GetRandomDeathAnim();
    static int GetRandomEquivalent( int iState ); // among the rows of the same type and flags
    // The request for the next cover-to-fire animation. The side asked for is where he wants to lean out; none: back into cover.
    static uint32_t GetCoverToFireFlags( int iCurrentState, bool bSwapInAndOut, bool bCurrentFinished, uint32_t uRequestFlags );
};
