#pragma once

// A client half that is drawn in the world, and that rays can hit. It tells all client code where the entity is now: between the
// places that the server has reported, and the same throughout a frame, however often it is asked.
//
// A `public virtual` base. Give it a place before asking for one.

#include "Core/Mireo_LOS_Data.h"
#include "Entity/Mireo_ClientEntity.h"
#include "Entity/Mireo_PosAndOriInterpolator.h"

class Mireo_Entity_Renderable : public Mireo_ClientEntity
{
public:
    enum RenderableFlags : uint8_t
    {
        RENDERABLE_HIDDEN = 0x1,        // from Render and rays; for the derived classes to heed
        RENDERABLE_DERIVED = 0x2,       // theirs too
        RENDERABLE_MOVING = 0x4,        // they keep it, in SetEntityCurrentlyMoving
        RENDERABLE_ALWAYS_MOVING = 0x8, // no sample brings it to rest
        RENDERABLE_NEVER_FROZEN = 0x10, // its position goes on while the world stands still
    };

    ~Mireo_Entity_Renderable() override;

    virtual void Render() = 0; // inside a batch of the sorted queue

    // True for a hit nearer than the one that the output holds.
    virtual bool LineCheck( const Mireo_LOS_InputData& /*xInput*/, Mireo_LOS_OutputData& /*xOutput*/ ) { return false; }

    // ---- Placing ----

    virtual void SetPositionAndOrientation( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation ); // at once

    // A state that the server half had at that network time. The second forgets all earlier ones, and starts under way.
    void SetNewPositionAndOrientation( const Mireo_Vector_3& xPosition, const Mireo_Quat& xOrientation, float fTime );
    void AddInterpolationSample( const Mireo_Vector_3& xPosition, const Mireo_Quat& xOrientation, const Mireo_Vector_3& xVelocity,
                                 float fTime );

    void SetTimeLagType( Mireo_TimeLagType eType );
    void SetRenderableFlag( RenderableFlags eFlag, bool bOn );

    // ---- Questions ----

    const Mireo_Vector_3& GetPosition() const;
    virtual const Mireo_Matrix_3x3& GetOrientation() const;
    Mireo_Vector_3 GetVelocity() const;        // units a second
    Mireo_Vector_3 GetAngularVelocity() const; // pitch, heading and roll, in radians a second

    Mireo_Vector_3 GetLastReportedPosition() const;
    Mireo_Quat GetLastReportedOrientationQuat() const; // needs an interpolator
    Mireo_Matrix_3x3 GetLastReportedOrientationMatrix() const;

    bool HasRenderableFlag( RenderableFlags eFlag ) const { return m_ucRenderableFlags & eFlag; }

    // The game sets it while its bullet camera flies: whatever has been placed once stays as it was last seen.
    static inline bool s_bWorldStandsStill = false;

protected:
    Mireo_Entity_Renderable();

    void SetOrientationForThisFrame( const Mireo_Matrix_3x3& xOrientation ); // whatever the samples say

    // A sample has set it moving, or brought it to rest.
    virtual void SetEntityCurrentlyMoving( bool /*bMoving*/ ) {}

    // A class whose entities never glide may reset it.
    mutable std::optional<Mireo_PosAndOriInterpolator> m_xPosAndOriInterpolator{ std::in_place };

private:
    static constexpr int NEVER_REFRESHED = -1;

    bool BeginRefresh( int& iRefreshedInFrame, bool bFreezes ) const;
    void RefreshPosition( bool bFreezes ) const;

    mutable int m_iPositionFrame = NEVER_REFRESHED;
    mutable int m_iOrientationFrame = NEVER_REFRESHED;
    mutable Mireo_Vector_3 m_xCachedPosition = {};
    mutable Mireo_Matrix_3x3 m_xCachedOrientation = MIREO_IDENTITY_3X3;
    mutable Mireo_Vector_3 m_xCachedVelocity = {};
    uint8_t m_ucRenderableFlags = RENDERABLE_MOVING;
};
