#pragma once

// The missions that a host plays in turn. Only the first m_iCount of them count, in comparisons too.

#include <array>
#include <cstdint>
#include <span>

class Mireo_RecordCursor;

struct Tovak_Mission_Rotation
{
    static constexpr int MAX_MISSIONS = 12;

    void Add( int iMission );  // a full list reports, and stays as it is
    void Remove( int iIndex ); // the later ones move up
    std::span<const int32_t> GetMissions() const { return std::span( m_aiMissions ).first( m_iCount ); }

    bool Fields( Mireo_RecordCursor& xRecord );
    bool operator==( const Tovak_Mission_Rotation& xOther ) const;

    int32_t m_iCount = 0;
    int32_t m_iCurrent = 0; // an index
    std::array<int32_t, MAX_MISSIONS> m_aiMissions = {};
};
