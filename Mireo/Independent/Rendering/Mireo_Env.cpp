/*
 * Keeps the records of a level's modules and its start positions, both found by index. The module
 * records must be created before one can be set, while the start positions grow as they come. A
 * bad index is reported; a write is then dropped, and a read gives a default record.
 */
#include "Rendering/Mireo_Env.h"

#include "Core/Mireo_Assert.h"

bool Mireo_Env::CreateModuleRecords( int iNumberOfModules )
{
    if ( !MIREO_VERIFY( m_axModules.empty(), "Created modules twice!" ) )
        return false;

    m_axModules.resize( iNumberOfModules );
    return true;
}

void Mireo_Env::SetModuleRecord( int iModule, const Mireo_EnvModule& xRecord )
{
    if ( CheckModuleIndex( iModule ) )
        m_axModules[iModule] = xRecord;
}

bool Mireo_Env::SetStartPosition( uint32_t uIndex, const Mireo_StartPosition& xStart )
{
    if ( !MIREO_VERIFY( uIndex < MAX_START_POSITIONS, "Too many start positions" ) )
        return false;

    // Index 3 in an empty list makes four entries, of which 0 to 2 hold the default until they are
    // set.
    if ( uIndex >= m_axStartPositions.size() )
        m_axStartPositions.resize( uIndex + 1 );
    m_axStartPositions[uIndex] = xStart;
    return true;
}

void Mireo_Env::MarkRegionSeen( int iModule )
{
    // Regions share bits from 32 on: region 33 marks the same bit as region 1.
    if ( CheckModuleIndex( iModule ) )
        m_uRegionsSeen |= Mireo_EnvModule::GetRegionBit( m_axModules[iModule].m_uRegion );
}

const Mireo_EnvModule& Mireo_Env::GetModuleRecord( int iModule ) const
{
    // Static, because a reference to it is returned.
    static constexpr Mireo_EnvModule s_xNone;
    return CheckModuleIndex( iModule ) ? m_axModules[iModule] : s_xNone;
}

const Mireo_StartPosition& Mireo_Env::GetStart( int iIndex ) const
{
    static constexpr Mireo_StartPosition s_xDefault;
    // The empty list is tested first, so a level without start positions gives the default without
    // a report.
    if ( m_axStartPositions.empty() ||
         !MIREO_VERIFY( iIndex >= 0 && iIndex < GetNumberOfStartPositions(), "Invalid start position index" ) )
        return s_xDefault;
    return m_axStartPositions[iIndex];
}

bool Mireo_Env::CheckModuleIndex( int iModule ) const
{
    return MIREO_VERIFY( iModule >= 0 && iModule < GetNumberOfModules(), "Invalid module index." );
}
