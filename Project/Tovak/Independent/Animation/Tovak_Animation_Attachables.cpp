/*
 * Describes everything that can be attached to a character or vehicle by one constant table, and
 * forms the names of its animations from the row's name and an action. The type is the index into
 * the table, so going from type to name takes no search, while going from hash to type walks the
 * rows. A row's traits tell which animations exist beyond the plain rest; a request for sling,
 * unsling or discard without the trait gives MIREO_HASH_ID_UNSET, and the special rests fall back
 * on the plain one. Plain rests are hashed once into a shared array, the other animations at each
 * request.
 */
#include "Animation/Tovak_Animation.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_String.h"

#include <algorithm>

namespace
{
// The animations that an attachable has besides its rest.
enum Animation_AttachableTrait : uint32_t
{
    // The values are single bits, so that a row can join several. This one covers both directions,
    // sling and unsling.
    Slings = 1,
    // Kept apart from Slings because the knife, the P38 and the binoculars can be slung but have
    // no discard animation.
    Discards = 2,
    // Set for the five rows from TOVAK_ATTACHMENT_SPRINGFIELD to TOVAK_ATTACHMENT_MAUSER. It
    // concerns the rest only: the prone forms of sling and discard don't depend on it.
    ProneRest = 4,
    // Set for the first three rows only, so a plain "mauser" keeps its ordinary rest on a corpse.
    CorpseRest = 8
};

// One row of the table. To add an attachable, add its type to the enum and its row at the same
// place; the two asserts after the table compare count and order.
struct Animation_Attachable
{
    // Repeats the row's own index. It lets the order be checked while compiling, and is what a
    // search by hash returns.
    Tovak_Attachment_Type m_eType;
    // Also the beginning of the names of all its animations, so a change here changes every hash
    // id formed from it, and the animations must be renamed to match.
    const char* m_szName;
    // A row that lists no traits, such as "bucket", has 0 here and only its plain rest.
    uint32_t m_uTraits = 0;
    // Must stay declared after m_szName, since members are initialised in the order of their
    // declaration and this one reads the name. The table is constexpr, so these hashes are worked
    // out while compiling.
    uint32_t m_uNameHash = Mireo_CalculateHashID( m_szName );
};

// clang-format off
constexpr Animation_Attachable s_axAttachables[] =
{
    { TOVAK_ATTACHMENT_SPRINGFIELD,                     "springfield",      Slings | Discards | ProneRest | CorpseRest },
    { TOVAK_ATTACHMENT_NAGAN_SCOPE,                     "nagan_scope",      Slings | Discards | ProneRest | CorpseRest },
    { TOVAK_ATTACHMENT_MAUSER_SCOPE,                    "mauser_scope",     Slings | Discards | ProneRest | CorpseRest },
    { TOVAK_ATTACHMENT_NAGAN,                           "nagan",            Slings | Discards | ProneRest },
    { TOVAK_ATTACHMENT_MAUSER,                          "mauser",           Slings | Discards | ProneRest },
    { TOVAK_ATTACHMENT_MACHGUN,                         "machgun",          Slings | Discards },
    { TOVAK_ATTACHMENT_KNIFE,                           "Knife",            Slings },
    { TOVAK_ATTACHMENT_P38,                             "P38",              Slings },
    { TOVAK_ATTACHMENT_LUGER,                           "luger",            Slings | Discards },
    { TOVAK_ATTACHMENT_MG42,                            "MG42",             Slings | Discards },
    { TOVAK_ATTACHMENT_MP40,                            "MP40",             Slings | Discards },
    { TOVAK_ATTACHMENT_DP28,                            "dp28",             Slings | Discards },
    { TOVAK_ATTACHMENT_ONESHOT_LAUNCHER,                "rocketlauncher1",  Slings | Discards },
    { TOVAK_ATTACHMENT_ROCKET_LAUNCHER,                 "rocketlauncher2",  Slings | Discards },
    { TOVAK_ATTACHMENT_PINEAPPLE,                       "Pineapple",        Slings | Discards },
    { TOVAK_ATTACHMENT_STICKGRENADE,                    "stickgrenade",     Slings | Discards },
    { TOVAK_ATTACHMENT_SMOKEGRENADE,                    "smokegrenade",     Slings | Discards },
    { TOVAK_ATTACHMENT_FAUSTROCKET,                     "FaustRocket" },
    { TOVAK_ATTACHMENT_SCHRECKROCKET,                   "schreckrocket" },
    { TOVAK_ATTACHMENT_TBOMB,                           "tbomb",            Slings | Discards },
    { TOVAK_ATTACHMENT_TNT,                             "tnt",              Slings | Discards },
    { TOVAK_ATTACHMENT_TRIPBOMB,                        "tripbomb",         Slings | Discards },
    { TOVAK_ATTACHMENT_ROCK,                            "Rock" },
    { TOVAK_ATTACHMENT_BUCKET,                          "bucket" },
    { TOVAK_ATTACHMENT_FOODCRATE,                       "foodcrate" },
    { TOVAK_ATTACHMENT_BINOCULARS,                      "Binoculars",       Slings },
    { TOVAK_ATTACHMENT_TRIPBOMB_STAKE,                  "tripbomb_stake" },
    { TOVAK_ATTACHMENT_SMALLMEDKIT,                     "smallmedkit" },
    { TOVAK_ATTACHMENT_BANDAGE,                         "bandage" },
    { TOVAK_ATTACHMENT_DOGTAG,                          "dogtag" },
    { TOVAK_ATTACHMENT_LANDSCAPE,                       "landscape" },
    { TOVAK_ATTACHMENT_AMMO_BELT,                       "ammo_belt" },
    { TOVAK_ATTACHMENT_AMMO_DRUM,                       "ammo_drum" },
    { TOVAK_ATTACHMENT_AMMO_MP40,                       "ammo_mp40" },
    { TOVAK_ATTACHMENT_AMMO_DP28,                       "ammo_dp28" },
    { TOVAK_ATTACHMENT_AMMO_PISTOL,                     "ammo_pistol" },
    { TOVAK_ATTACHMENT_AMMO_RIFLE,                      "ammo_rifle" },
    { TOVAK_ATTACHMENT_GCAP,                            "gcap" },
    { TOVAK_ATTACHMENT_GHAT,                            "ghat" },
    { TOVAK_ATTACHMENT_GHAT2,                           "ghat2" },
    { TOVAK_ATTACHMENT_GHELM,                           "ghelm" },
    { TOVAK_ATTACHMENT_GHELM2,                          "ghelm2" },
    { TOVAK_ATTACHMENT_SSHELM,                          "sshelm" },
    { TOVAK_ATTACHMENT_RCAP,                            "rcap" },
    { TOVAK_ATTACHMENT_RCAP2,                           "rcap2" },
    { TOVAK_ATTACHMENT_RFURHAT,                         "rfurhat" },
    { TOVAK_ATTACHMENT_RHAT,                            "rhat" },
    { TOVAK_ATTACHMENT_RHAT1,                           "rhat1" },
    { TOVAK_ATTACHMENT_RHAT2,                           "rhat2" },
    { TOVAK_ATTACHMENT_RHAT3,                           "rhat3" },
    { TOVAK_ATTACHMENT_RHAT4,                           "rhat4" },
    { TOVAK_ATTACHMENT_RHELM1,                          "rhelm1" },
    { TOVAK_ATTACHMENT_RHELM2,                          "rhelm2" },
    { TOVAK_ATTACHMENT_RHELM3,                          "rhelm3" },
    { TOVAK_ATTACHMENT_RHOOD,                           "rhood" },
    { TOVAK_ATTACHMENT_NCAP1,                           "ncap1" },
    { TOVAK_ATTACHMENT_NCAP2,                           "ncap2" },
    { TOVAK_ATTACHMENT_NCAP3,                           "ncap3" },
    { TOVAK_ATTACHMENT_NCAP4,                           "ncap4" },
    { TOVAK_ATTACHMENT_HEADPHONES,                      "headphones" },
    { TOVAK_ATTACHMENT_RFPACK1,                         "rfpack1" },
    { TOVAK_ATTACHMENT_RFPACK2,                         "rfpack2" },
    { TOVAK_ATTACHMENT_RFPACK4,                         "rfpack4" },
    { TOVAK_ATTACHMENT_RFPACK5,                         "rfpack5" },
    { TOVAK_ATTACHMENT_RFPACK6,                         "rfpack6" },
    { TOVAK_ATTACHMENT_RFPACK8,                         "rfpack8" },
    { TOVAK_ATTACHMENT_RFPACK9,                         "rfpack9" },
    { TOVAK_ATTACHMENT_BACKPACK,                        "backpack" },
    { TOVAK_ATTACHMENT_BACKPACKRADIO,                   "backpackradio" },
    { TOVAK_ATTACHMENT_RBACK1,                          "rback1" },
    { TOVAK_ATTACHMENT_RBACK2,                          "rback2" },
    { TOVAK_ATTACHMENT_RBACK3,                          "rback3" },
    { TOVAK_ATTACHMENT_RBACK4,                          "rback4" },
    { TOVAK_ATTACHMENT_RBACK5,                          "rback5" },
    { TOVAK_ATTACHMENT_RBACK6,                          "rback6" },
    { TOVAK_ATTACHMENT_RBACK7,                          "rback7" },
    { TOVAK_ATTACHMENT_RBACK8,                          "rback8" },
    { TOVAK_ATTACHMENT_RBACK9,                          "rback9" },
    { TOVAK_ATTACHMENT_RBACK10,                         "rback10" },
    { TOVAK_ATTACHMENT_RBACK11,                         "rback11" },
    { TOVAK_ATTACHMENT_RBACK12,                         "rback12" },
    { TOVAK_ATTACHMENT_RBACK13,                         "rback13" },
    { TOVAK_ATTACHMENT_GBACK1,                          "gback1" },
    { TOVAK_ATTACHMENT_GBACK2,                          "gback2" },
    { TOVAK_ATTACHMENT_GBACK3,                          "gback3" },
    { TOVAK_ATTACHMENT_GBACK4,                          "gback4" },
    { TOVAK_ATTACHMENT_EYE_GREEN,                       "eye_green" },
    { TOVAK_ATTACHMENT_EYE_BLUE,                        "eye_blue" },
    { TOVAK_ATTACHMENT_EYE_BROWN,                       "eye_brown" },
    { TOVAK_ATTACHMENT_EYE_OLIVE,                       "eye_olive" },
    { TOVAK_ATTACHMENT_GORE_ENTRY,                      "gore_entry_small" },
    { TOVAK_ATTACHMENT_GORE_EXIT,                       "gore_entry_small" },
    { TOVAK_ATTACHMENT_GORE_CHEST_ENTRY,                "gore_entry_small" },
    { TOVAK_ATTACHMENT_GORE_CHEST_EXIT,                 "gore_entry_small" },
    { TOVAK_ATTACHMENT_TIGER_TRACKL,                    "tiger_trackL" },
    { TOVAK_ATTACHMENT_TIGER_TRACKR,                    "tiger_trackR" },
    { TOVAK_ATTACHMENT_TIGER_DRUM,                      "tiger_drum" },
    { TOVAK_ATTACHMENT_TIGER_CAP,                       "tiger_cap" },
    { TOVAK_ATTACHMENT_TIGER_VIEWSLOT,                  "tiger_viewslot" },
    { TOVAK_ATTACHMENT_TIGER_VIEWSLOT_DEAD,             "tiger_viewslot_dead" },
    { TOVAK_ATTACHMENT_KINGTIGER_TRACKL,                "kingtiger_trackl" },
    { TOVAK_ATTACHMENT_KINGTIGER_TRACKR,                "kingtiger_trackr" },
    { TOVAK_ATTACHMENT_KINGTIGER_DRUM,                  "kingtiger_drum" },
    { TOVAK_ATTACHMENT_KINGTIGER_CAP,                   "kingtiger_cap" },
    { TOVAK_ATTACHMENT_KINGTIGER_VIEWSLOT,              "kingtiger_viewslot" },
    { TOVAK_ATTACHMENT_KINGTIGER_VIEWSLOT_DEAD,         "kingtiger_viewslot_dead" },
    { TOVAK_ATTACHMENT_T34_TRACKL,                      "t34_trackl" },
    { TOVAK_ATTACHMENT_T34_TRACKR,                      "t34_trackr" },
    { TOVAK_ATTACHMENT_T34_DRUM,                        "t34_drum" },
    { TOVAK_ATTACHMENT_T34_CAP,                         "t34_cap" },
    { TOVAK_ATTACHMENT_T34_VIEWSLOT,                    "t34_viewslot" },
    { TOVAK_ATTACHMENT_T34_VIEWSLOT_DEAD,               "t34_viewslot_dead" },
    { TOVAK_ATTACHMENT_IS_2_TRACKL,                     "IS_2_trackL" },
    { TOVAK_ATTACHMENT_IS_2_TRACKR,                     "IS_2_trackR" },
    { TOVAK_ATTACHMENT_IS_2_DRUM,                       "IS_2_drum" },
    { TOVAK_ATTACHMENT_IS_2_CAP,                        "IS_2_cap" },
    { TOVAK_ATTACHMENT_IS_2_VIEWSLOT,                   "IS_2_viewslot" },
    { TOVAK_ATTACHMENT_IS_2_VIEWSLOT_DEAD,              "IS_2_viewslot_dead" },
    { TOVAK_ATTACHMENT_IS_2_WINTER_TRACKL,              "IS_2_winter_trackL" },
    { TOVAK_ATTACHMENT_IS_2_WINTER_TRACKR,              "IS_2_winter_trackR" },
    { TOVAK_ATTACHMENT_IS_2_WINTER_DRUM,                "IS_2_winter_drum" },
    { TOVAK_ATTACHMENT_IS_2_WINTER_CAP,                 "IS_2_winter_cap" },
    { TOVAK_ATTACHMENT_IS_2_WINTER_VIEWSLOT,            "IS_2_winter_viewslot" },
    { TOVAK_ATTACHMENT_IS_2_WINTER_VIEWSLOT_DEAD,       "IS_2_winter_viewslot_dead" },
    { TOVAK_ATTACHMENT_OPEL_FWHEEL,                     "Opel_fwheel" },
    { TOVAK_ATTACHMENT_OPEL_FWHEEL_BLOWN,               "Opel_fwheel_blown" },
    { TOVAK_ATTACHMENT_OPEL_BWHEEL,                     "Opel_bwheel" },
    { TOVAK_ATTACHMENT_OPEL_BWHEEL_BLOWN,               "Opel_bwheel_blown" },
    { TOVAK_ATTACHMENT_OPEL_FUELTANKS,                  "Opel_fueltanks" },
    { TOVAK_ATTACHMENT_OPEL_CAP,                        "Opel_cap" },
    { TOVAK_ATTACHMENT_RTRUCK_FWHEEL,                   "rtruck_fwheel" },
    { TOVAK_ATTACHMENT_RTRUCK_FWHEEL_BLOWN,             "rtruck_fwheel_blown" },
    { TOVAK_ATTACHMENT_RTRUCK_BWHEEL,                   "rtruck_bwheel" },
    { TOVAK_ATTACHMENT_RTRUCK_BWHEEL_BLOWN,             "rtruck_bwheel_blown" },
    { TOVAK_ATTACHMENT_RTRUCK_FUELTANKS,                "rtruck_fueltanks" },
    { TOVAK_ATTACHMENT_RTRUCK_CAP,                      "rtruck_cap" },
    { TOVAK_ATTACHMENT_TAXIPLANE_WHEELL,                "taxiplane_wheell" },
    { TOVAK_ATTACHMENT_TAXIPLANE_WHEELR,                "taxiplane_wheelr" },
    { TOVAK_ATTACHMENT_TAXIPLANE_BACKWHEEL,             "taxiplane_backwheel" },
    { TOVAK_ATTACHMENT_TAXIPLANE_ROTOR,                 "taxiplane_rotor" },
    { TOVAK_ATTACHMENT_TAXIPLANE_GLASS,                 "taxiplane_glass" },
    { TOVAK_ATTACHMENT_TAXIPLANE_DOOR_GLASS,            "taxiplane_door_glass" },
    { TOVAK_ATTACHMENT_MOTORBIKE1_FWHEEL,               "motorbike1_fwheel" },
    { TOVAK_ATTACHMENT_MOTORBIKE1_FWHEEL_BLOWN,         "motorbike1_fwheel_blown" },
    { TOVAK_ATTACHMENT_MOTORBIKE1_CAP,                  "motorbike1_cap" },
    { TOVAK_ATTACHMENT_RHALFTRACK_FWHEEL,               "rhalftrack_fwheel" },
    { TOVAK_ATTACHMENT_RHALFTRACK_FWHEEL_BLOWN,         "rhalftrack_fwheel_blown" },
    { TOVAK_ATTACHMENT_RHALFTRACK_LTRACK,               "rhalftrack_ltrack" },
    { TOVAK_ATTACHMENT_RHALFTRACK_RTRACK,               "rhalftrack_rtrack" },
    { TOVAK_ATTACHMENT_GHALFTRACK_FWHEEL,               "ghalftrack_fwheel" },
    { TOVAK_ATTACHMENT_GHALFTRACK_FWHEEL_BLOWN,         "ghalftrack_fwheel_blown" },
    { TOVAK_ATTACHMENT_GHALFTRACK_L,                    "ghalftrack_L" },
    { TOVAK_ATTACHMENT_GHALFTRACK_R,                    "ghalftrack_R" },
    { TOVAK_ATTACHMENT_BA20_WHEEL,                      "ba20_wheel" },
    { TOVAK_ATTACHMENT_BA20_WHEEL_BLOWN,                "ba20_wheel_blown" },
    { TOVAK_ATTACHMENT_GERMAN_ARMOUREDCAR_WHEEL,        "german_armouredcar_wheel" },
    { TOVAK_ATTACHMENT_GERMAN_ARMOUREDCAR_WHEEL_BLOWN,  "german_armouredcar_wheel_blown" },
    { TOVAK_ATTACHMENT_BM13_FWHEEL,                     "bm13_fwheel" },
    { TOVAK_ATTACHMENT_BM13_FWHEEL_BLOWN,               "bm13_fwheel_blown" },
    { TOVAK_ATTACHMENT_BM13_BWHEEL,                     "bm13_bwheel" },
    { TOVAK_ATTACHMENT_BM13_BWHEEL_BLOWN,               "bm13_bwheel_blown" },
    { TOVAK_ATTACHMENT_BM13_ROCKET,                     "bm13_rocket" },
    { TOVAK_ATTACHMENT_KUBELWAGEN_WHEEL,                "kubelwagen_wheel" },
    { TOVAK_ATTACHMENT_KUBELWAGEN_WHEEL_BLOWN,          "kubelwagen_wheel_blown" },
};
// clang-format on
static_assert( std::size( s_axAttachables ) == TOVAK_NUM_ATTACHMENT_TYPES );
// The functions below read s_axAttachables[iType] without comparing the type, so each row must
// stand at the index its type has as a number. Two swapped rows stop the build here, where the
// count alone would not show them.
static_assert( std::ranges::all_of( s_axAttachables,
                                    []( const auto& xRow ) { return &xRow - s_axAttachables == xRow.m_eType; } ) );

// Ample for the names formed here: the longest, "german_armouredcar_wheel_blown_rest", has 35
// characters. A longer name or action in the table must still fit, with its closing zero.
constexpr size_t MAX_ANIMATION_NAME = 256;

// Becomes true once and stays so, as the names the array is made from are constant.
bool s_bRestAnimsBuilt = false;
// Indexed by type. All entries are 0 until BuildRestAnimTable has run, so read them through
// GetAttachmentRestAnim, which sees to that.
uint32_t s_auRestAnims[TOVAK_NUM_ATTACHMENT_TYPES];

// TOVAK_ATTACHMENT_NULL counts as outside, so a true answer also means that the type may be used
// as an index into both arrays.
bool Animation_IsAttachable( int iType )
{
    return iType > TOVAK_ATTACHMENT_NULL && iType < TOVAK_NUM_ATTACHMENT_TYPES;
}

// The range is tested first and guards the read of the table. A type out of range simply has no
// traits; whoever wants it reported must do so itself.
bool Animation_HasTrait( int iType, Animation_AttachableTrait eTrait )
{
    return Animation_IsAttachable( iType ) && ( s_axAttachables[iType].m_uTraits & eTrait );
}

// Reports only, and changes no answer: for a bad type the false comes from Animation_HasTrait.
// TOVAK_ATTACHMENT_NULL is let through, since holding nothing is a normal case.
void Animation_CheckAttachmentType( int eType )
{
    MIREO_ASSERT( eType >= TOVAK_ATTACHMENT_NULL && eType < TOVAK_MAX_ATTACHMENT_TYPE, "Invalid attachment type" );
}

// Reads the table unchecked, so the caller must have made sure of iType: through a trait, which
// implies the range, or by counting only through existing types.
uint32_t Animation_HashAttachableAnim( int iType, const char* szAction, int iPosture = TOVAK_HUMAN_POSTURE_STAND )
{
    char szName[MAX_ANIMATION_NAME];
    // Only prone has names of its own; crouching shares those of standing. For "mauser" and
    // "sling" that is "mauser_prone_sling" when prone and "mauser_sling" otherwise.
    Mireo_String::Format( szName, iPosture == TOVAK_HUMAN_POSTURE_PRONE ? "%s_prone_%s" : "%s_%s",
                          s_axAttachables[iType].m_szName, szAction );
    return Mireo_CalculateHashID( szName );
}
}

const char* Tovak_Animation::GetAttachableName( int iType )
{
    // TOVAK_ATTACHMENT_NULL is tested first, so that it gives null without a report, while any
    // other type outside the table is reported.
    if ( iType == TOVAK_ATTACHMENT_NULL || !MIREO_VERIFY( Animation_IsAttachable( iType ), "Invalid attachable type" ) )
        return nullptr;
    return s_axAttachables[iType].m_szName;
}

uint32_t Tovak_Animation::GetAttachableHash( int iType )
{
    // The name is asked for only as a test of the type: if it is null, the table must not be read
    // with this index. A bad type is thus reported there, once.
    return GetAttachableName( iType ) ? s_axAttachables[iType].m_uNameHash : MIREO_HASH_ID_UNSET;
}

int Tovak_Animation::GetAttachableFromHash( uint32_t uHash )
{
    // Walks the rows from the front, so of several with the same name the first is found. The four
    // gore types all have "gore_entry_small", and its hash gives TOVAK_ATTACHMENT_GORE_ENTRY for
    // each of them.
    const auto* pxFound = std::ranges::find( s_axAttachables, uHash, &Animation_Attachable::m_uNameHash );
    // An unknown hash isn't reported, so the caller must check for TOVAK_ATTACHMENT_NULL.
    return pxFound != std::end( s_axAttachables ) ? pxFound->m_eType : TOVAK_ATTACHMENT_NULL;
}

int Tovak_Animation::GetEyeAttachmentType( int iEyeColour )
{
    // Relies on the four eye types following one another in the order of the colours: colour 2 is
    // TOVAK_ATTACHMENT_EYE_GREEN + 2, TOVAK_ATTACHMENT_EYE_BROWN. A colour outside 0 to 3 would
    // name some unrelated attachable, so it gives TOVAK_ATTACHMENT_NULL.
    return iEyeColour >= 0 && iEyeColour < TOVAK_NUM_EYE_COLOURS ? TOVAK_ATTACHMENT_EYE_GREEN + iEyeColour
                                                                 : TOVAK_ATTACHMENT_NULL;
}

int Tovak_Animation::GetGoreAttachmentType( int iHitLocation, bool bEntry )
{
    // GetBoneHitLocation answers an invalid bone with TOVAK_NUM_GORE_POINTS. That value ends here,
    // so such a hit gets no wound.
    if ( iHitLocation < 0 || iHitLocation >= TOVAK_NUM_GORE_POINTS )
        return TOVAK_ATTACHMENT_NULL;
    // Both halves of the chest share one pair of types; all the other locations share the pair
    // below.
    if ( iHitLocation == TOVAK_HIT_LOCATION_UPPER_CHEST || iHitLocation == TOVAK_HIT_LOCATION_LOWER_CHEST )
        return bEntry ? TOVAK_ATTACHMENT_GORE_CHEST_ENTRY : TOVAK_ATTACHMENT_GORE_CHEST_EXIT;
    return bEntry ? TOVAK_ATTACHMENT_GORE_ENTRY : TOVAK_ATTACHMENT_GORE_EXIT;
}

bool Tovak_Animation::IsSlingableAttachment( int iType )
{
    // An impossible type is reported, yet the call goes on and answers false.
    Animation_CheckAttachmentType( iType );
    return Animation_HasTrait( iType, Slings );
}

bool Tovak_Animation::IsDiscardableAttachment( int iType )
{
    Animation_CheckAttachmentType( iType );
    return Animation_HasTrait( iType, Discards );
}

uint32_t Tovak_Animation::GetAttachmentSlingAnim( int iType, int iPosture )
{
    // The trait is tested before the name is formed, which also keeps a type out of range away
    // from the table. The posture isn't checked: whatever isn't prone gets the standing name.
    return IsSlingableAttachment( iType ) ? Animation_HashAttachableAnim( iType, "sling", iPosture ) : MIREO_HASH_ID_UNSET;
}

uint32_t Tovak_Animation::GetAttachmentUnslingAnim( int iType, int iPosture )
{
    // There is no trait for unslinging alone: what can be slung can be unslung.
    return IsSlingableAttachment( iType ) ? Animation_HashAttachableAnim( iType, "unsling", iPosture ) : MIREO_HASH_ID_UNSET;
}

uint32_t Tovak_Animation::GetAttachmentDiscardAnim( int iType, int iPosture )
{
    // Tests Discards and not Slings, so the knife gives MIREO_HASH_ID_UNSET here although it has a
    // sling animation.
    return IsDiscardableAttachment( iType ) ? Animation_HashAttachableAnim( iType, "discard", iPosture ) : MIREO_HASH_ID_UNSET;
}

void Tovak_Animation::BuildRestAnimTable()
{
    // Called by Initialise and again by every request for a rest, so it must cost next to nothing
    // once the table is there.
    if ( s_bRestAnimsBuilt )
        return;
    // Every type gets an entry, as the plain rest needs no trait: "bucket" gives the hash of
    // "bucket_rest".
    for ( int iType = 0; iType < TOVAK_NUM_ATTACHMENT_TYPES; ++iType )
        s_auRestAnims[iType] = Animation_HashAttachableAnim( iType, "rest" );
    // Set after the loop, so that it is true only when every entry has been filled.
    s_bRestAnimsBuilt = true;
}

uint32_t Tovak_Animation::GetAttachmentRestAnim( int iType )
{
    // Makes the call work even if Initialise has not run yet. It must come before the read below,
    // which would otherwise give 0.
    BuildRestAnimTable();
    // To hold nothing is not reported, a type out of range is. Both give MIREO_HASH_ID_UNSET and
    // never reach the array.
    if ( iType == TOVAK_ATTACHMENT_NULL || !MIREO_VERIFY( Animation_IsAttachable( iType ), "Invalid attachment type" ) )
        return MIREO_HASH_ID_UNSET;
    return s_auRestAnims[iType];
}

uint32_t Tovak_Animation::GetAttachmentCorpseRestAnim( int iType )
{
    // "mauser_scope" gives the hash of "mauser_scope_rest_corpse", hashed anew at each call;
    // "mauser" lacks the trait and gets its stored plain rest. A bad type has no traits either, so
    // it takes the second way, and GetAttachmentRestAnim reports it.
    return Animation_HasTrait( iType, CorpseRest ) ? Animation_HashAttachableAnim( iType, "rest_corpse" )
                                                   : GetAttachmentRestAnim( iType );
}

uint32_t Tovak_Animation::GetAttachmentProneRestAnim( int iType )
{
    // Here the posture is part of the action and comes last: "nagan_rest_prone", unlike
    // "nagan_prone_sling". The default posture must therefore stay in the call, since passing
    // prone as well would put the word in twice. Types without the trait keep their plain rest
    // when the man lies down.
    return Animation_HasTrait( iType, ProneRest ) ? Animation_HashAttachableAnim( iType, "rest_prone" )
                                                  : GetAttachmentRestAnim( iType );
}
