#pragma once

// What the client halves of vehicles and gun nests share: a body that has no spine, a muzzle on it, and how rays meet it.

#include "Entity/Dynamic/Tovak_ClientEntity_Actor.h"

class Tovak_ClientEntity_Machine : public Tovak_ClientEntity_Actor
{
public:
    void Render() override;
    bool HandleMessage( const Mireo_Message* pxMessage ) override;

    bool LineCheck( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput ) override; // its box first, then its body
    bool GetMuzzlePoint( Mireo_Vector_3& xPosition, Mireo_Matrix_3x3* pxOrientation, int iMuzzle ) const override;

protected:
    void SetBodySkin( const char* szSkin ); // makes a body, if it has none
    void SkipToEndOfAnim();
    bool FindMarker( const char* szName, Mireo_Vector_3& xPosition, Mireo_Matrix_3x3* pxOrientation = nullptr ) const;

    void OnDestroyed() override;
    virtual void OnKilled() = 0; // before the eyes of this machine: not one that arrives dead

private:
    // Looked up once between two poses.
    struct Muzzle
    {
        bool m_bKnown = false;
        bool m_bFound = false;
        Mireo_Vector_3 m_xPosition = {};
        Mireo_Matrix_3x3 m_xOrientation = MIREO_IDENTITY_3X3;
    };
    mutable Muzzle m_xMuzzle;
};
