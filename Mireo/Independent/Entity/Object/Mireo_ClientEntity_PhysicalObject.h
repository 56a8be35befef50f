#pragma once

// The client half of everything that has a shape in the world. It draws its shape instance where the entity is, answers rays, and
// follows the health, the shape and the place of its server half. Updates may arrive out of order: health and shape each ignore
// what is older than the last that they took.
//
// A `public virtual` base. The update messages are the derived class's to answer, through ApplyUpdate.

#include "Core/Mireo_Assert.h"
#include "Entity/Mireo_Entity_Renderable.h"
#include "Entity/Object/Mireo_PhysicalObjectRecords.h"
#include "Network/Mireo_Message.h"
#include "Shapes/Mireo_ShapeInstance.h"

class Mireo_ClientEntity_PhysicalObject : public virtual Mireo_Entity_Renderable
{
public:
    virtual void ReadChunk( Mireo_RecordCursor& xRecord ); // its first state, from the server half's part of a record

    void Render() override;
    bool LineCheck( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput ) override;
    void SetPositionAndOrientation( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation ) override;

    bool HandleMessage( const Mireo_Message* pxMessage ) override; // a destruct, or a change of animation

    // A static object is placed by its first update whatever bWithPosition says, and again only after a change of animation.
    void ApplyUpdate( const Mireo_Message_PhysicalObject_Update& xUpdate, float fTime, bool bWithPosition = true );
    void SetHealthIfNewer( float fHealth, float fTime );
    void SetShapeIfNewer( uint32_t uShapeID, float fTime );
    void SetAnimationIfNewer( uint32_t uShapeID, uint32_t uAnimID, uint32_t uAnimFlags, float fAnimTime, float fTime );

    float GetHealth() const { return m_fHealth; }
    Mireo_ShapeInstance& GetShapeInstance() { return m_xShapeInstance; }
    const Mireo_ShapeInstance& GetShapeInstance() const { return m_xShapeInstance; }

protected:
    Mireo_ClientEntity_PhysicalObject() = default;

    void SetEntityCurrentlyMoving( bool bMoving ) override;

    // Where its shape is drawn, and hit, while it moves.
    virtual Mireo_Vector_3 GetShownPosition() const { return GetPosition(); }

    // Both are called while GetHealth still gives the old value.
    virtual void OnDestroyed();                          // from above 0 to 0 or less: plays the sound of its shape
    virtual void OnHealthChanged( float /*fHealth*/ ) {} // any other change

    // True, and the time is noted, unless the value is older than the last of its kind.
    static bool TakeIfNewer( float& fLastTime, float fTime );

    // False, with a report, for a message that doesn't hold just such a record.
    template <class Record> static bool ReadUpdate( const Mireo_Message& xMessage, Record& xRecord );

    Mireo_ShapeInstance m_xShapeInstance;

private:
    void ApplyStaticPlace( const Mireo_Vector_3& xPosition, const Mireo_Quat& xOrientation, float fTime );
    void RestAt( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation );

    float m_fHealth = 0.0f;
    float m_fHealthTime = 0.0f;
    float m_fShapeTime = 0.0f;
    bool m_bPlaced = false; // of a static object
    bool m_bAnimationChanged = false;
};

template <class Record> bool Mireo_ClientEntity_PhysicalObject::ReadUpdate( const Mireo_Message& xMessage, Record& xRecord )
{
    return MIREO_VERIFY( xMessage.Read( xRecord ), "no data" );
}
