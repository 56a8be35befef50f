#pragma once

// One wall of a building with its doors and windows. The outer face stands on the site's x axis and looks to the front.

#include "Levels/Content_Site.h"

struct Content_Opening
{
    Content_Rectangle m_xArea;
    const Content_Picture* m_pxFilling = nullptr; // none: one can see, shoot and climb through
    bool m_bArched = false;
};

struct Content_Facade
{
    float m_fHalfWidth, m_fThickness;
    Content_Colour m_xPaint; // of closed doors
    std::vector<Content_Opening> m_axOpenings = {};

    // Each between two heights.
    void AddOutside( const Content_Site& xSite, const Content_Finish& xFinish, float fBottom, float fTop ) const;
    void AddInside( const Content_Site& xSite, const Content_Finish& xFinish, float fBottom, float fTop ) const;

    // A course of stones along the foot, broken by the doors.
    void AddPlinth( const Content_Site& xSite, float fHeight ) const;

    // The sides of the openings, and what fills them.
    void AddOpenings( const Content_Site& xSite, const Content_Finish& xFinish ) const;
};
