#pragma once

// Collects what the entities draw between Begin and Flush, and draws it in a good order: first the opaque things, grouped by
// texture, then the translucent ones from back to front, for each camera apart. When the queue is full, what it holds is drawn
// at once, so nothing is lost but some of the order. What is added must live until the flush. It allocates nothing.

#include <cstdint>

class Mireo_Animation;
class Mireo_ShapeInstance;
struct Mireo_Matrix_3x3;
struct Mireo_Vector_3;

inline constexpr int MIREO_SORTEDRENDER_QUEUESIZE = 640;
inline constexpr uint32_t MIREO_SORTEDRENDER_STORAGESIZE = 32768; // bytes

// What the queue needs of a pane of glass.
class Mireo_SortedGlass
{
public:
    virtual void Render( uint32_t uCameraMask ) = 0;
    virtual Mireo_Vector_3 GetCentre() const = 0;

protected:
    ~Mireo_SortedGlass() = default;
};

class Mireo_SortedRender
{
public:
    static void Begin();
    static bool IsActive() { return m_bActive; } // false while the items are drawn, so that they don't queue themselves again

    // Adding something translucent changes the current camera.
    static void AddShape( Mireo_ShapeInstance* pxInstance, uint32_t uCameraMask );
    static void AddAnimatedSkin( Mireo_Animation* pxAnimation, const Mireo_Vector_3& xPosition,
                                 const Mireo_Matrix_3x3& xOrientation, uint32_t uCameraMask, uint32_t uRenderFlags,
                                 const Mireo_Vector_3& xCentre, float fRadius );
    static void AddGlass( Mireo_SortedGlass* pxGlass, uint32_t uCameraMask );

    static void Flush();

private:
    static inline bool m_bActive = false;
};
