#pragma once

// Sets a vehicle down on the ground: drops four or six wheels on to the level, and lays a plane on them. Each frame the owner
// sets heading and position, calls Update, and reads the place. One that is kept from frame to frame tilts smoothly.

#include "Core/Mireo_Maths.h"

#include <array>

class Tovak_Vehicle_Track_Dynamics
{
public:
    explicit Tovak_Vehicle_Track_Dynamics( int iWheels );

    void SetDimensions( float fFront, float fRear, float fLeft, float fRight ); // metres from its position to the wheels
    void SetHeading( const Mireo_Vector_3& xHeading ) { m_xHeading = xHeading; }
    void SetPosition( const Mireo_Vector_3& xPosition ) { m_xPosition = xPosition; }

    void Update();

    // Where a wheel has no ground from 3 m above to 5 m below, they are what was set.
    Mireo_Vector_3 GetPosition() const;
    Mireo_Matrix_3x3 GetOrientation() const;

private:
    static constexpr int MAX_WHEELS = 6;

    bool DropWheels();
    void LiftWheelsOntoObjects();
    bool FindSupport( int iA, int iB, int iC, Mireo_Vector_3& xNormal ) const;
    void FitPlane();

    int m_iWheels;
    float m_fFront = 0.0f, m_fRear = 0.0f, m_fLeft = 0.0f, m_fRight = 0.0f;
    Mireo_Vector_3 m_xHeading = {};
    Mireo_Vector_3 m_xPosition = {};
    std::array<Mireo_Vector_3, MAX_WHEELS> m_axWheels = {}; // left and right: of the rear, the front, the middle

    Mireo_Vector_3 m_xNormal = {}; // out of the ground
    float m_fOffset = 0.0f;
    bool m_bFirstFit = true;
    bool m_bPlaneValid = false;
    bool m_bNoGround = false;
};
