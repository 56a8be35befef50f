#pragma once

// The view of the running bullet camera, and the bullet in it. The first update makes it. While there is one, the players'
// cameras look through it and the other client halves stand still.

#include "Entity/Event/Tovak_Message_BulletCam.h"
#include "Entity/Mireo_Entity_Renderable.h"
#include "Shapes/Mireo_ShapeInstance.h"

class Tovak_ClientEntity_BulletCam : public Mireo_Entity_Renderable
{
public:
    static constexpr const char* BULLET_SHAPE_NAME = "Bullet_InFlight"; // it points along +z

    Tovak_ClientEntity_BulletCam();
    ~Tovak_ClientEntity_BulletCam() override;
    static void Create( const Mireo_Message* pxMessage );

    static inline Tovak_ClientEntity_BulletCam* s_pxBulletCamInstance = nullptr;

    void Process() override;
    void Render() override;

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void ApplyUpdate( const Tovak_Message_BulletCam& xFlight );

    // Of the camera; GetPosition and GetOrientation tell the same.
    const Mireo_Vector_3& GetCameraPosition() const { return m_xCameraPosition; }
    const Mireo_Vector_3& GetDirection() const { return m_xCameraDirection; }
    float GetFieldOfView() const { return m_fFieldOfView; } // radians

private:
    void FollowPath();
    Mireo_Vector_3 GetLookPoint( const Mireo_Vector_3& xBullet ) const;

    Tovak_Message_BulletCam m_xFlight;
    Mireo_ShapeInstance m_xBullet;
    Mireo_Vector_3 m_xCameraPosition = {};
    Mireo_Vector_3 m_xCameraDirection = { 0.0f, 0.0f, 1.0f };
    float m_fFieldOfView = 1.0f;
    float m_fElapsed = 0.0f; // real seconds
};
