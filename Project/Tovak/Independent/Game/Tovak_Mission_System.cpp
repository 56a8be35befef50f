/*
 * Answers questions about a mission by fetching its row through GetRow and reading one column or
 * testing flag bits, so a caller need not check an id first. The one piece of game state is
 * s_eCurrentMission, which the setters change and the objectives follow. SetCurrentMission and
 * ReloadMissionData also rebuild the objectives, while the other setters change the id alone.
 * Searches walk the table by row or along the next links, and end in TOVAK_MISSION_NULL.
 */
#include "Game/Tovak_Mission_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_String.h"
#include "Entity/Tovak_ServerEntity_Event.h"
#include "Entity/Tovak_ServerEntity_VolumeTrigger.h"
#include "Game/Tovak_Mission_Data.h"

namespace
{
// One flag can stand for several modes. Level flags of 0x0C3F hold 0x10 and 0x20, which give the
// single-player bit and all the co-op bits.
constexpr struct
{
    Tovak_Mission_Flag m_eFlag;
    uint32_t m_uModes;
} s_axMissionModes[] = {
    { TOVAK_MISSION_SINGLE_PLAYER, TOVAK_GAME_MODE_SINGLE_PLAYER },
    { TOVAK_MISSION_COOP, TOVAK_GAME_MODES_COOP },
    { TOVAK_MISSION_DEATHMATCH, TOVAK_GAME_MODE_DEATHMATCH },
    { TOVAK_MISSION_TEAM_DEATHMATCH, TOVAK_GAME_MODE_TEAM_DEATHMATCH },
    { TOVAK_MISSION_ROLE_MODES, TOVAK_GAME_MODES_WITH_ROLES },
};

Mireo_UnicodeChar s_wszLoadingCaption[256];

// The last mask keeps mode and other flags from counting as platforms, whatever uPlatforms holds.
// TOVAK_MISSION_NULL has no flags and so is for none.
bool Missions_IsForPlatforms( int eMission, uint32_t uPlatforms )
{
    return Tovak_Mission_System::GetMissionFlags( eMission ) & uPlatforms & TOVAK_MISSION_PLATFORMS;
}

bool Missions_IsSelectable( int eMission, uint32_t uModeMask )
{
    return Tovak_Mission_System::IsMissionAvailableInMode( eMission, uModeMask ) &&
           ( Tovak_Mission_System::GetMissionFlags( eMission ) & TOVAK_MISSION_SELECTABLE );
}

// Goes by row, not along the next links, so the lowest id that passes wins.
template <class Test> int Missions_FindFirst( Test fnTest )
{
    for ( int eMission = 0; eMission < TOVAK_NUMBER_OF_MISSIONS; ++eMission )
    {
        if ( fnTest( eMission ) )
            return eMission;
    }
    return TOVAK_MISSION_NULL;
}

// Keeps a null text away from the %s of GetLoadingCaption.
const Mireo_UnicodeChar* Missions_OrEmpty( const Mireo_UnicodeChar* wszText )
{
    return wszText ? wszText : u"";
}
}

void Tovak_Mission_System::SetCurrentMission( int eMission )
{
    SetCurrentMissionId( eMission );
    // Tests the stored id, not the argument: an id outside the table has become TOVAK_MISSION_NULL
    // by now and takes this branch too.
    if ( s_eCurrentMission == TOVAK_MISSION_NULL )
    {
        FreeMissionData();
        return;
    }
    Tovak_Mission_Data::LoadMissionData( s_eCurrentMission );
    Tovak_ServerEntity_VolumeTrigger::ClearTypeCounters();
}

void Tovak_Mission_System::SetCurrentMissionId( int eMission )
{
    // In the table a row's id equals its position, so a valid id comes back unchanged and any
    // other turns into that of the empty row.
    s_eCurrentMission = GetRow( eMission ).m_eMission;
}

void Tovak_Mission_System::SetMissionForPlatform( uint32_t uPlatforms, int eMission )
{
    s_eCurrentMission = Missions_IsForPlatforms( eMission, uPlatforms ) ? eMission : TOVAK_MISSION_NULL;
}

// Looks one link ahead only: a next mission that isn't for these platforms gives none, not the one
// behind it. After the last mission the current one is none, so a further call begins again with
// the first.
void Tovak_Mission_System::AdvanceMission( uint32_t uPlatforms )
{
    if ( s_eCurrentMission == TOVAK_MISSION_NULL )
        s_eCurrentMission = Missions_FindFirst( [=]( int eMission ) { return Missions_IsForPlatforms( eMission, uPlatforms ); } );
    else
        SetMissionForPlatform( uPlatforms, GetRow( s_eCurrentMission ).m_eNextMission );
}

void Tovak_Mission_System::FreeMissionData()
{
    Tovak_Mission_Data::FreeObjectives();
}

void Tovak_Mission_System::ReloadMissionData()
{
    // Frees the objectives but leaves s_eCurrentMission, which the load below needs.
    FreeMissionData();
    Tovak_ServerEntity_Event::UpdateAll();
    Tovak_Mission_Data::LoadMissionData( s_eCurrentMission );
}

int Tovak_Mission_System::GetDirectNextMission()
{
    const Tovak_Mission_Table_Row& xRow = GetRow( s_eCurrentMission );
    // The link alone isn't enough. Row 4 has 0x200 among its flags and gives 6; row 7 has a link
    // to 8 but no such flag, and gives none.
    return xRow.m_uFlags & TOVAK_MISSION_FOLLOW_ON ? xRow.m_eNextMission : TOVAK_MISSION_NULL;
}

bool Tovak_Mission_System::IsCurrentMissionFlag400()
{
    return GetMissionFlags( s_eCurrentMission ) & TOVAK_MISSION_LIGHTING;
}

bool Tovak_Mission_System::CheckMissionOrNull( int eMission )
{
    return MIREO_VERIFY( eMission >= TOVAK_MISSION_NULL && eMission < TOVAK_NUMBER_OF_MISSIONS, "Invalid mission" );
}

const char* Tovak_Mission_System::GetLevelFileName( int eMission )
{
    // Null for TOVAK_MISSION_NULL and for an id outside the table.
    return GetRow( eMission ).m_szLevelFile;
}

uint32_t Tovak_Mission_System::GetMissionFlags( int eMission )
{
    return GetRow( eMission ).m_uFlags;
}

int Tovak_Mission_System::GetOperationNumber( int eMission )
{
    return GetRow( eMission ).m_iOperation;
}

uint32_t Tovak_Mission_System::GetMissionModeMask( int eMission )
{
    // Stricter than GetRow, which takes TOVAK_MISSION_NULL without a report.
    if ( !MIREO_VERIFY( IsMission( eMission ), "Invalid Mission" ) )
        return 0;

    uint32_t uModeMask = 0;
    for ( const auto& [eFlag, uModes] : s_axMissionModes )
    {
        if ( GetMissionFlags( eMission ) & eFlag )
            uModeMask |= uModes;
    }
    return uModeMask;
}

bool Tovak_Mission_System::IsMissionAvailableInMode( int eMission, uint32_t uModeMask )
{
    // One mode in common is enough. The platform is fixed to PC, the bit that LeaveOutAbsentLevels
    // clears.
    return ( GetMissionModeMask( eMission ) & uModeMask ) && Missions_IsForPlatforms( eMission, TOVAK_MISSION_PLATFORM_PC );
}

int Tovak_Mission_System::GetFirstSelectableMission( uint32_t uModeMask )
{
    return Missions_FindFirst( [=]( int eMission ) { return Missions_IsSelectable( eMission, uModeMask ); } );
}

int Tovak_Mission_System::GetNextSelectableMission( int eMission, uint32_t uModeMask )
{
    if ( GetMissionFlags( eMission ) & TOVAK_MISSION_FOLLOW_ON )
        return TOVAK_MISSION_NULL;

    // Steps before it tests, so the mission passed in isn't its own answer. The links must not
    // form a ring, or this wouldn't end. TOVAK_MISSION_NULL is tested first because
    // Missions_IsSelectable would report it. From row 7 the link leads to 8, which is selectable.
    do
        eMission = GetRow( eMission ).m_eNextMission;
    while ( eMission != TOVAK_MISSION_NULL && !Missions_IsSelectable( eMission, uModeMask ) );
    return eMission;
}

int Tovak_Mission_System::FindLastMission( uint32_t uPlatforms )
{
    return FindLastOfCampaign( uPlatforms, false );
}

int Tovak_Mission_System::FindLastVariantMission( uint32_t uPlatforms )
{
    return FindLastOfCampaign( uPlatforms, true );
}

int Tovak_Mission_System::FindLastOfCampaign( uint32_t uPlatforms, bool bVariant )
{
    // Starting at LAST_CAMPAIGN_ROW keeps the bonus levels and the multiplayer maps out.
    for ( int eMission = LAST_CAMPAIGN_ROW; eMission >= 0; --eMission )
    {
        // The flag test yields 0 or 0x100, so it needs the bool before it can be compared with
        // bVariant. With all levels present, the PC gets 34 for false and 3 for true.
        if ( Missions_IsForPlatforms( eMission, uPlatforms ) &&
             bool( GetMissionFlags( eMission ) & TOVAK_MISSION_VARIANT ) == bVariant )
            return eMission;
    }
    return TOVAK_MISSION_NULL;
}

int Tovak_Mission_System::GetDescriptionTextId( int eMission )
{
    return GetRow( eMission ).m_iDescriptionText;
}

int Tovak_Mission_System::GetSecondTextId( int eMission )
{
    return GetRow( eMission ).m_iSecondText;
}

int Tovak_Mission_System::GetObjectiveTextBase( int eMission )
{
    return GetRow( eMission ).m_iObjectiveTexts;
}

int Tovak_Mission_System::GetMissionNameTextId( int eMission )
{
    return GetRow( eMission ).m_iNameText;
}

int Tovak_Mission_System::GetMissionTitleTextId( int eMission )
{
    // A bad id is swapped for TOVAK_MISSION_NULL before GetRow sees it, so it is reported once and
    // not twice.
    const bool bKnown = MIREO_VERIFY( IsMission( eMission ) || eMission == TOVAK_MISSION_NULL, "Invalid enum range" );
    return GetRow( bKnown ? eMission : TOVAK_MISSION_NULL ).m_iTitleText;
}

const Mireo_LocalisedTextPage* Tovak_Mission_System::FindTextPage()
{
    return Mireo_LocalisedText::FindPage( Mireo_CalculateHashID( "TOVAK_MISSION" ) );
}

const Mireo_UnicodeChar* Tovak_Mission_System::GetMissionNameText( int eMission )
{
    const Mireo_LocalisedTextPage* pxMissionText = FindTextPage();
    if ( !MIREO_VERIFY( pxMissionText, "Mission text not found" ) )
        return nullptr;
    return Mireo_LocalisedText::GetPageText( pxMissionText, GetMissionNameTextId( eMission ) );
}

const Mireo_UnicodeChar* Tovak_Mission_System::GetMissionText( int eMission )
{
    const Mireo_LocalisedTextPage* pxMissionText = FindTextPage();
    if ( !MIREO_VERIFY( pxMissionText, "couldn't get mission text" ) )
        return nullptr;
    return Mireo_LocalisedText::GetPageText( pxMissionText, GetMissionTitleTextId( eMission ) );
}

const Mireo_UnicodeChar* Tovak_Mission_System::GetLoadingCaption( int eMission )
{
    const Mireo_UnicodeChar* const wszName = Missions_OrEmpty( GetMissionNameText( eMission ) );
    // The maps have the same text as name and title, so theirs shows the name alone, still on the
    // second line.
    if ( eMission >= FIRST_MAP_ROW )
        Mireo_String::Format( s_wszLoadingCaption, u"\n%s", wszName );
    else
        Mireo_String::Format( s_wszLoadingCaption, u"%s:\n%s", Missions_OrEmpty( GetMissionText( eMission ) ), wszName );
    return s_wszLoadingCaption;
}
