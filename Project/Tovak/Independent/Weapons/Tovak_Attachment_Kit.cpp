/*
 * Picks at random what a soldier wears on his head, back or belt, by team and variant. Draw looks
 * for the one row of the table that fits and chooses among its models, with nothing at all as one
 * more choice. It keeps no state of its own and returns the model's hash, or 0 for an empty point.
 */
#include "Weapons/Tovak_Attachment_Kit.h"

#include "Animation/Tovak_Animation.h"
#include "Core/Mireo_Random.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_Human.h"

namespace
{
// One team's choices for one point and variant. The list only refers to its elements, which live
// as long as the table because the rows are written out in its own braces; a row put together
// elsewhere and copied in would refer to elements already gone.
struct KitRow
{
    Tovak_Team m_eTeam;
    Tovak_Attach_Point m_ePoint;
    int m_iVariant;
    std::initializer_list<Tovak_Attachment_Type> m_aeChoices;
};

// Draw lowers any later point to this one, so a single row serves both pouches. That relies on
// head and pack coming before it in the enum, and on Draw being asked for no point beyond the
// pouches, which would be given a pouch as well.
constexpr Tovak_Attach_Point KIT_POUCH = TOVAK_POINT_STICK_GRENADES; // stands for both

// clang-format off
const KitRow s_axAttachmentKitRows[] =
{
    { TOVAK_TEAM_RUSSIAN, TOVAK_POINT_HEAD,  1, { TOVAK_ATTACHMENT_RCAP, TOVAK_ATTACHMENT_RCAP2 } },
    { TOVAK_TEAM_RUSSIAN, TOVAK_POINT_HEAD,  2, { TOVAK_ATTACHMENT_RCAP, TOVAK_ATTACHMENT_RCAP2, TOVAK_ATTACHMENT_RHELM1, TOVAK_ATTACHMENT_RHAT } },
    { TOVAK_TEAM_RUSSIAN, TOVAK_POINT_HEAD,  3, { TOVAK_ATTACHMENT_NCAP1, TOVAK_ATTACHMENT_NCAP2 } },
    { TOVAK_TEAM_RUSSIAN, TOVAK_POINT_HEAD,  4, { TOVAK_ATTACHMENT_RHAT3 } },
    { TOVAK_TEAM_RUSSIAN, TOVAK_POINT_HEAD,  5, { TOVAK_ATTACHMENT_RHELM2 } },
    { TOVAK_TEAM_RUSSIAN, TOVAK_POINT_HEAD,  7, { TOVAK_ATTACHMENT_RHELM3 } },
    { TOVAK_TEAM_RUSSIAN, TOVAK_POINT_HEAD,  8, { TOVAK_ATTACHMENT_RCAP, TOVAK_ATTACHMENT_RCAP2 } },
    { TOVAK_TEAM_RUSSIAN, TOVAK_POINT_HEAD,  9, { TOVAK_ATTACHMENT_RHAT1 } },
    { TOVAK_TEAM_RUSSIAN, TOVAK_POINT_HEAD, 10, { TOVAK_ATTACHMENT_RHAT1 } },
    { TOVAK_TEAM_RUSSIAN, TOVAK_POINT_HEAD, 11, { TOVAK_ATTACHMENT_NCAP3, TOVAK_ATTACHMENT_NCAP4 } },
    { TOVAK_TEAM_RUSSIAN, TOVAK_POINT_HEAD, 12, { TOVAK_ATTACHMENT_RFURHAT } },
    { TOVAK_TEAM_RUSSIAN, TOVAK_POINT_HEAD, 13, { TOVAK_ATTACHMENT_RHAT4 } },
    { TOVAK_TEAM_RUSSIAN, TOVAK_POINT_PACK,  1, { TOVAK_ATTACHMENT_RBACK1, TOVAK_ATTACHMENT_RBACK2, TOVAK_ATTACHMENT_RBACK3, TOVAK_ATTACHMENT_RBACK4 } },
    { TOVAK_TEAM_RUSSIAN, TOVAK_POINT_PACK,  2, { TOVAK_ATTACHMENT_RBACK5 } },
    { TOVAK_TEAM_RUSSIAN, TOVAK_POINT_PACK,  3, { TOVAK_ATTACHMENT_RBACK6 } },
    { TOVAK_TEAM_RUSSIAN, TOVAK_POINT_PACK, 10, { TOVAK_ATTACHMENT_RBACK7 } },
    { TOVAK_TEAM_RUSSIAN, TOVAK_POINT_PACK, 11, { TOVAK_ATTACHMENT_RBACK11, TOVAK_ATTACHMENT_RBACK12, TOVAK_ATTACHMENT_RBACK13 } },
    { TOVAK_TEAM_RUSSIAN, TOVAK_POINT_PACK, 13, { TOVAK_ATTACHMENT_RBACK8, TOVAK_ATTACHMENT_RBACK9, TOVAK_ATTACHMENT_RBACK10 } },
    { TOVAK_TEAM_RUSSIAN, KIT_POUCH,         1, { TOVAK_ATTACHMENT_RFPACK4, TOVAK_ATTACHMENT_RFPACK5 } },
    { TOVAK_TEAM_RUSSIAN, KIT_POUCH,         4, { TOVAK_ATTACHMENT_RFPACK6 } },
    { TOVAK_TEAM_RUSSIAN, KIT_POUCH,        11, { TOVAK_ATTACHMENT_RFPACK8, TOVAK_ATTACHMENT_RFPACK9 } },
    { TOVAK_TEAM_GERMAN,  TOVAK_POINT_HEAD,  1, { TOVAK_ATTACHMENT_GCAP, TOVAK_ATTACHMENT_GHAT } },
    { TOVAK_TEAM_GERMAN,  TOVAK_POINT_HEAD,  2, { TOVAK_ATTACHMENT_GHELM } },
    { TOVAK_TEAM_GERMAN,  TOVAK_POINT_HEAD,  3, { TOVAK_ATTACHMENT_GCAP } },
    { TOVAK_TEAM_GERMAN,  TOVAK_POINT_HEAD,  4, { TOVAK_ATTACHMENT_GHAT2 } },
    { TOVAK_TEAM_GERMAN,  TOVAK_POINT_HEAD,  5, { TOVAK_ATTACHMENT_GHELM } },
    { TOVAK_TEAM_GERMAN,  TOVAK_POINT_HEAD,  6, { TOVAK_ATTACHMENT_GCAP } },
    { TOVAK_TEAM_GERMAN,  TOVAK_POINT_HEAD,  7, { TOVAK_ATTACHMENT_GHELM2 } },
    { TOVAK_TEAM_GERMAN,  TOVAK_POINT_HEAD,  8, { TOVAK_ATTACHMENT_GCAP, TOVAK_ATTACHMENT_GHAT } },
    { TOVAK_TEAM_GERMAN,  TOVAK_POINT_HEAD,  9, { TOVAK_ATTACHMENT_GCAP } },
    { TOVAK_TEAM_GERMAN,  TOVAK_POINT_HEAD, 12, { TOVAK_ATTACHMENT_GCAP } },
    { TOVAK_TEAM_GERMAN,  TOVAK_POINT_HEAD, 13, { TOVAK_ATTACHMENT_SSHELM } },
    { TOVAK_TEAM_GERMAN,  TOVAK_POINT_PACK,  1, { TOVAK_ATTACHMENT_GBACK1, TOVAK_ATTACHMENT_GBACK2, TOVAK_ATTACHMENT_GBACK3, TOVAK_ATTACHMENT_GBACK4 } },
};
// clang-format on

// Their skins have hats and packs of their own, or must have none.
constexpr Tovak_Skin_Type s_aeSkinsWithoutKit[] = { TOVAK_SKIN_SCIENTIST1, TOVAK_SKIN_SCIENTIST2, TOVAK_SKIN_MECHANIC1,
                                                    TOVAK_SKIN_MECHANIC2,  TOVAK_SKIN_MECHANIC3,  TOVAK_SKIN_MECHANIC4,
                                                    TOVAK_SKIN_MECHANIC5,  TOVAK_SKIN_SCIENTIST3, TOVAK_SKIN_SCIENTIST4,
                                                    TOVAK_SKIN_SCIENTIST5, TOVAK_SKIN_MECHANIC6,  TOVAK_SKIN_MECHANIC7,
                                                    TOVAK_SKIN_MECHANIC8,  TOVAK_SKIN_MECHANIC9,  TOVAK_SKIN_MECHANIC10 };
}

// Each call draws afresh, so two calls for the same man can differ, also between his two pouches;
// whoever needs a lasting outfit must keep the result.
uint32_t Tovak_Attachment_Kit::Draw( Tovak_Attach_Point ePoint, Tovak_Team eTeam, int iSkinType, int iVariant )
{
    MIREO_ASSERT( iVariant >= Tovak_ServerEntity_Human::NO_VARIANT && iVariant < Tovak_ServerEntity_Human::NUM_VARIANTS,
                  "Invalid AI type for random attachment selection" );
    // Goes before the table, so these skins get nothing whatever their team and variant.
    if ( std::ranges::count( s_aeSkinsWithoutKit, iSkinType ) > 0 )
        return 0;

    for ( const KitRow& xRow : s_axAttachmentKitRows )
    {
        // The first row that fits ends the search, so a second one for the same team, point and
        // variant would never be used; more choices belong in the existing row.
        if ( xRow.m_eTeam != eTeam || xRow.m_ePoint != std::min( ePoint, KIT_POUCH ) || xRow.m_iVariant != iVariant )
            continue;
        // One outcome more than there are choices, and the last means nothing. With four packs the
        // remainder is by 5: a random value of 13 gives 6, then 1, the second pack; 9 gives 4, and
        // no pack. A row with a single model thus leaves the point empty about half the time, and
        // each model added makes that rarer.
        const size_t uChoice = ( Mireo_Random::GetValue() >> 1 ) % ( xRow.m_aeChoices.size() + 1 );
        // An initializer_list has no index operator, hence the way through its data.
        return uChoice < xRow.m_aeChoices.size() ? Tovak_Animation::GetAttachableHash( std::data( xRow.m_aeChoices )[uChoice] )
                                                 : 0;
    }
    // No row is a normal case and not reported: there is none for a Russian's head at variant 6,
    // for a German's at 10 and 11, or for any German pouch. No random value is used up then.
    return 0;
}
