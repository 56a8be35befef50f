#pragma once

// The catalogue of what characters look like and carry, and of the animations that are neither a human's nor a vehicle's.
// All of it is constant. Types and states are taken as plain numbers, as they come from files and peers: one that doesn't exist
// is reported, and the answer is null, 0 or the NULL value of its kind. Animations are given as the hash ids of their names.

#include "Animation/Tovak_AnimFlags.h"
#include "Animation/Tovak_AnimStates.h"
#include "Animation/Tovak_Attachment_Type.h"
#include "Animation/Tovak_Human_Bones.h"
#include "Animation/Tovak_Skin_Type.h"

#include <cstdint>

inline constexpr uint32_t TOVAK_MAX_MP_TEAM_SKINS = 8;
inline constexpr int TOVAK_NUM_EYE_COLOURS = 4;

enum Tovak_Nest_Type : int32_t
{
    TOVAK_NEST_NULL = -1,
    TOVAK_NEST_MG42,
    TOVAK_NEST_WITHOUT_MODEL,
    TOVAK_NUM_NEST_TYPES
};

enum Tovak_Rat_Type : int32_t
{
    TOVAK_RAT_LIVE,
    TOVAK_RAT_DEAD,
    TOVAK_NUM_RAT_TYPES
};

class Tovak_Animation
{
public:
    // Before a level is played. Builds the look-up tables of humans, vehicles and attachables, the first time only.
    static void Initialise();
    static void BuildRestAnimTable();

    // Characters (Tovak_Animation_Characters.cpp)
    static const char* GetCharacterSkinName( int iSkinType );
    static int GetCharacterTypeSide( int iSkinType ); // a Tovak_Team; neutral, without a report, for an unknown type
    static int GetCharacterNameTextId( int iSkinType );

    // The characters that players may be in network games (Tovak_Animation_TeamSkins.cpp)
    static int GetMultiplayerTeamSkin( uint32_t uIndex ); // a Tovak_Skin_Type
    static int GetFirstSkinOfTeam( int iTeam );           // of one of the two armies
    static bool IsSkinValidForMultiplayer( int iSkinType );
    static uint32_t GetMultiplayerSkinIndex( int iSkinType ); // TOVAK_MAX_MP_TEAM_SKINS, reported, for any other
    static int GetTeamOfSkin( int iSkinType );
    static bool IsSkinValidForTeam( int iSkinType, int iTeam ); // only the two armies mind what their men wear

    // Attachables (Tovak_Animation_Attachables.cpp). TOVAK_ATTACHMENT_NULL is never reported.
    static const char* GetAttachableName( int iType );
    static uint32_t GetAttachableHash( int iType );
    static int GetAttachableFromHash( uint32_t uHash );
    static int GetEyeAttachmentType( int iEyeColour );
    static int GetGoreAttachmentType( int iHitLocation, bool bEntry );
    static bool IsSlingableAttachment( int iType );
    static bool IsDiscardableAttachment( int iType );
    static uint32_t GetAttachmentSlingAnim( int iType, int iPosture );
    static uint32_t GetAttachmentUnslingAnim( int iType, int iPosture );
    static uint32_t GetAttachmentDiscardAnim( int iType, int iPosture );
    static uint32_t GetAttachmentRestAnim( int iType );
    static uint32_t GetAttachmentCorpseRestAnim( int iType );
    static uint32_t GetAttachmentProneRestAnim( int iType );

    // Machine-gun nests, rats and eyes. A state that the type doesn't have gives null or 0 without a report.
    static const char* GetGunNestName( int iNestType );
    static const char* GetGunNestAnimName( int iNestType, int iState );
    static uint32_t GetGunNestAnimHash( int iNestType, int iState );
    static int GetGunNestAnimFromHash( int iNestType, uint32_t uHash );
    static const char* GetRatName( int iRatType );
    static const char* GetRatAnimName( int iRatType, int iState );
    static uint32_t GetEyeAnimHash( int iState );
    static int GetRandomEyeAnim();

    // Bones. TOVAK_BONE_NONE counts as the chest, but as no main bone.
    static Tovak_Body_Region GetBoneBodyRegion( int iBone );
    static Tovak_Hit_Location GetBoneHitLocation( int iBone );
    static bool IsHeadBone( int iBone ) { return iBone == TOVAK_BONE_HEAD; }
    static bool IsMainBone( int iBone ); // the trunk and the long bones

    // How a state of a human, a vehicle or an eye is played.
    static bool IsAnimToPlayLooped( int iState );
    static bool IsAnimToPlayTweened( int /*iState*/ ) { return true; }
    static bool IsAnimToPlayPlainTween( int iState ); // false: with MireoAnimationFlag_NoRootTween
};
