// Shapes and lights in a level.

#include "Driver/Driver_Level.h"

#include "Core/Mireo_HashID.h"
#include "Light/Mireo_Lighting_System.h"
#include "Light/Mireo_Photon.h"
#include "Rendering/Mireo_PlatformRenderObject.h"
#include "Shapes/Mireo_ShapeInstance.h"

namespace
{
// Puts shapes and lamps into the level that Driver_Level holds, and dark lights into the lighting
// system. Prop and Lamp are level items: the words make them with Add and find them again by type,
// so a number in a script is a place in the list of that type. A dark light has no such item and
// can't be addressed again from here.
constexpr Mireo_Vector_3 LAMP_COLOUR = { 0.9f, 0.7f, 0.4f };

class Prop : public Driver_LevelItem
{
public:
    // The heading is in radians; the word converts it from degrees.
    Prop( const std::string& xName, const Mireo_Vector_3& xPosition, float fHeading )
        : m_xInstance( Mireo_CalculateHashID( xName ) )
    {
        // Thrown from the constructor, so no Prop without a shape comes into being.
        if ( !m_xInstance.HasShape() )
            throw Driver_Failure( "there is no such shape" );
        m_xInstance.SetPositionAndOrientation( xPosition, Mireo_Euler_3{ 0.0f, fHeading, 0.0f }.ToMatrix() );
        m_xInstance.SetFlag( Mireo_ShapeInstance::FLAG_FIND_GROUND, true );
        m_xInstance.EnableLightingRecord( true );
        // Comes after the place and the flags, so that the update finds them set.
        m_xInstance.UpdateModule();
    }

    void Render() override { m_xInstance.Render(); }

    Mireo_ShapeInstance m_xInstance;
};

// Owns its photon from creation to release. The pointer is const, so the photon released is the
// one that was created.
class Lamp : public Driver_LevelItem
{
public:
    Lamp() { m_pxPhoton->m_xColour = LAMP_COLOUR; }
    ~Lamp() override { Mireo_Photon::Release( m_pxPhoton ); }

    Mireo_Photon* const m_pxPhoton = Mireo_Photon::Create();
};
}

DRIVER_WORD( "shape", "NAME X Y Z HEADING", "places one of the level's shapes; nothing bumps into it" )
{
    // Name and place are read in statements of their own, because the order in which the arguments
    // of one call are evaluated isn't fixed.
    const std::string xName = xArguments.Word();
    const Mireo_Vector_3 xPosition = xArguments.Vector();
    Driver_Level::Get().Add<Prop>( xName, xPosition, Mireo_Maths::DegToRad( xArguments.Float() ) );
}

DRIVER_WORD( "print shapes", "", "the level of detail of each placed shape, 0 being the finest" )
{
    for ( int iNumber = 0; const Prop* pxProp : Driver_Level::Get().GetAll<Prop>() )
    {
        const Mireo_ObjectStrip* pxStrip = Mireo_PlatformRenderObject::FindStrip( pxProp->m_xInstance.GetShapeHashID() );
        if ( !pxStrip )
            throw Driver_Failure( "a shape has nothing to draw" );

        // This is a strip of the same chain, chosen for the place of the shape.
        const Mireo_ObjectStrip& xShown =
            Mireo_PlatformRenderObject::ChooseLevelOfDetail( *pxStrip, pxProp->m_xInstance.m_xPosition );
        int iLevel = 0;
        // Counts the steps from the first strip to the chosen one, by address: two steps down the
        // chain give level 2. It relies on the chosen strip being in this chain.
        for ( ; pxStrip != &xShown; pxStrip = pxStrip->m_pxNextLowerStrip )
            ++iLevel;
        Driver::Print( "shape %d: detail %d, %u triangles", iNumber++, iLevel, xShown.m_xStrip.m_uNumberOfTriangles );
    }
}

DRIVER_WORD( "lamp", "N X Y Z RANGE", "moves that lamp, or lights the next; they are numbered from 0, and range 0 puts one out" )
{
    Driver_Level& xLevel = Driver_Level::Get();
    const int iNumber = xArguments.Int();
    // With two lamps, 0 and 1 are found, 2 lights a third, and any other number is left to
    // GetNumbered.
    Lamp& xLamp = iNumber == std::ssize( xLevel.GetAll<Lamp>() ) ? xLevel.Add<Lamp>() : xLevel.GetNumbered<Lamp>( iNumber );
    xLamp.m_pxPhoton->m_xPosition = xArguments.Vector();
    xLamp.m_pxPhoton->m_fRange = xArguments.Float();
}

DRIVER_WORD( "darkness", "X Y Z RANGE SHARE", "adds a dark light to the level's own" )
{
    Mireo_Light* pxLight = Mireo_Lighting_System::AddLight();
    if ( !pxLight )
        throw Driver_Failure( "the level has too many lights" );
    // The values in braces are evaluated in the order written, so they take the words of the
    // script in the order X Y Z, RANGE, SHARE.
    pxLight->Store( { .m_xPosition = xArguments.Vector(),
                      .m_fRange = xArguments.Float(),
                      .m_fDarkness = xArguments.Float(),
                      .m_uFlags = Mireo_Light::FLAG_MAKES_PHOTON | Mireo_Light::FLAG_DARK } );
    // Must follow Store, so that the new light has its values by then.
    Mireo_Lighting_System::BuildStaticPhotons();
}
