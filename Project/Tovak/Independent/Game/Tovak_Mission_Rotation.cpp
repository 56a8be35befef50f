/*
 * Edits, records and compares the list of missions, keeping the count within the array and the
 * current index within the count, or at 0 when the list is empty.
 */
#include "Game/Tovak_Mission_Rotation.h"

#include "Core/Mireo_Assert.h"
#include "Game/Tovak_Mission_System.h"
#include "Game/Tovak_Record_Parts.h"

namespace
{
constexpr uint32_t ROTATION_VERSION = 0;
}

void Tovak_Mission_Rotation::Add( int iMission )
{
    if ( MIREO_VERIFY( m_iCount < MAX_MISSIONS, "Out of slots for maps" ) )
        m_aiMissions[m_iCount++] = iMission;
}

void Tovak_Mission_Rotation::Remove( int iIndex )
{
    if ( iIndex < 0 || iIndex >= m_iCount )
        return;
    std::shift_left( m_aiMissions.begin() + iIndex, m_aiMissions.begin() + m_iCount, 1 );
    --m_iCount;
    // With 3 missions and the last one current, a removal leaves 2 and moves m_iCurrent from 2 to
    // 1.
    m_iCurrent = std::min( m_iCurrent, std::max( m_iCount - 1, 0 ) );
}

bool Tovak_Mission_Rotation::Fields( Mireo_RecordCursor& xRecord )
{
    if ( !MIREO_VERIFY( xRecord.Version( ROTATION_VERSION ) <= ROTATION_VERSION, "Unrecognised Chunk Version" ) )
        return false;

    const uint32_t uCount = xRecord.Count( m_iCount, sizeof( int32_t ) );
    // Checked before m_iCount takes the value, because GetMissions and the array below span that
    // many places.
    if ( !MIREO_VERIFY( uCount <= MAX_MISSIONS, "Out of slots for maps" ) )
        return false;

    m_iCount = static_cast<int32_t>( uCount );
    Tovak_BoundedField( xRecord, m_iCurrent, 0, std::max( m_iCount - 1, 0 ) );
    xRecord.Array( std::span( m_aiMissions ).first( uCount ) );
    // The missions are tested after they have been stored, so on false the list may already hold
    // what was read.
    return !xRecord.HasFailed() &&
           MIREO_VERIFY( std::ranges::all_of( GetMissions(), Tovak_Mission_System::IsMission ), "Invalid mission" );
}

bool Tovak_Mission_Rotation::operator==( const Tovak_Mission_Rotation& xOther ) const
{
    return m_iCurrent == xOther.m_iCurrent && std::ranges::equal( GetMissions(), xOther.GetMissions() );
}
