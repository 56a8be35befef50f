#pragma once

// A level's environment: its name, the region and flags of each module, and the places where players start. The level's chunks
// fill it; the modules' geometry is in Mireo_Module_System.

#include "Core/Mireo_Maths.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

inline constexpr uint32_t MIREO_MODULE_FLAG_EXCLUDED = 2; // left out of visibility and "which module" queries, but still solid

struct Mireo_EnvModule
{
    static constexpr uint32_t GetRegionBit( uint32_t uRegion ) { return 1u << ( uRegion & 31 ); }

    uint32_t m_uRegion = 0;
    uint32_t m_uRequiredRegions = 0; // bits of the regions that must be present while a camera is inside
    uint32_t m_uModuleFlags = 0;
};

struct Mireo_StartPosition
{
    Mireo_Vector_3 m_xPosition = { 0.0f, -0.2f, 0.0f };
    Mireo_Matrix_3x3 m_xOrientation = MIREO_IDENTITY_3X3;
    uint32_t m_uValue = 0; // the level author's; the engine gives it no meaning
};

class Mireo_Env
{
public:
    static constexpr uint32_t MAX_START_POSITIONS = 1024;

    explicit Mireo_Env( std::string_view xName ) : m_xName( xName ) {}

    bool CreateModuleRecords( int iNumberOfModules ); // once
    void SetModuleRecord( int iModule, const Mireo_EnvModule& xRecord );
    bool SetStartPosition( uint32_t uIndex, const Mireo_StartPosition& xStart ); // in any order; gaps hold the default

    void MarkRegionSeen( int iModule );

    const std::string& GetName() const { return m_xName; }
    int GetNumberOfModules() const { return static_cast<int>( m_axModules.size() ); }
    const Mireo_EnvModule& GetModuleRecord( int iModule ) const;
    uint32_t GetRequiredRegions( int iModule ) const { return GetModuleRecord( iModule ).m_uRequiredRegions; }
    bool IsModuleExcluded( int iModule ) const { return GetModuleRecord( iModule ).m_uModuleFlags & MIREO_MODULE_FLAG_EXCLUDED; }

    // A level without start positions gives the default for every index.
    int GetNumberOfStartPositions() const { return static_cast<int>( m_axStartPositions.size() ); }
    const Mireo_Vector_3& GetStartPosition( int iIndex ) const { return GetStart( iIndex ).m_xPosition; }
    const Mireo_Matrix_3x3& GetStartOrientation( int iIndex ) const { return GetStart( iIndex ).m_xOrientation; }
    const Mireo_StartPosition& GetStart( int iIndex ) const;

    // Of this frame: the required regions of the modules that hold a camera, and the regions of those seen through a link.
    uint32_t m_uRequiredRegionsSeen = 0;
    uint32_t m_uRegionsSeen = 0;

private:
    bool CheckModuleIndex( int iModule ) const;

    std::string m_xName;
    std::vector<Mireo_EnvModule> m_axModules;
    std::vector<Mireo_StartPosition> m_axStartPositions;
};
