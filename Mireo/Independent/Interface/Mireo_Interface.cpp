/*
 * Ties the menu bar and the overlays into one interface and gives them the tools they share for
 * measuring and drawing. In a frame the pointer's movement is latched first, then the menu bar
 * updates, and then the overlays, which are told whether the bar is open. Rendering starts with
 * the overlays, so that the menus are painted over them.
 */
#include "Interface/Mireo_Interface.h"

#include "Interface/Mireo_Cursor.h"
#include "Interface/Mireo_Menubar_System.h"
#include "Interface/Mireo_Overlay_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "Rendering/Mireo_ToolsText.h"

namespace
{
constexpr uint32_t INTERFACE_FOG_COLOUR = 0x304050;
constexpr Mireo_ScreenRectangle INTERFACE_FOG_REGION = { 0.45f, 0.45f, 0.55f, 0.55f }; // where it is thickest

int s_iInterfaceFog = MIREO_TEXTURE_NONE;
}

void Mireo_Interface::Initialise()
{
    // Empties both systems first, so that a second call starts afresh.
    Shutdown();
    Mireo_ToolsText::LoadToolsFontTexture();
    s_iInterfaceFog = Mireo_TextureManagement::FindOrAddTexture( "\\tools\\fog.bmp", Mireo_TextureManagement::GetLoadGroup() );
    Mireo_Cursor::Initialise(); // last: it loads what has been asked for
}

void Mireo_Interface::Shutdown()
{
    Mireo_Menubar_System::Reset();
    Mireo_Overlay_System::Reset();
}

void Mireo_Interface::Update()
{
    Mireo_Cursor::LatchMove();
    Mireo_Menubar_System::Update();
    Mireo_Overlay_System::Update( Mireo_Menubar_System::IsOpen() );
}

bool Mireo_Interface::IsActive()
{
    return Mireo_Menubar_System::IsOpen() || Mireo_Overlay_System::HasTakenInput();
}

void Mireo_Interface::Render()
{
    Mireo_Overlay_System::Render();
    Mireo_Menubar_System::Render();
}

Mireo_Vector_2 Mireo_Interface::GetScreenSize()
{
    // Pixels over the size of a cell; the result may end in part of a cell.
    return { static_cast<float>( Mireo_PlatformRender::GetScreenWidth() ) / Mireo_ToolsText::fCELL_WIDTH,
             static_cast<float>( Mireo_PlatformRender::GetScreenHeight() ) / Mireo_ToolsText::fCELL_HEIGHT };
}

bool Mireo_Interface::IsEitherButtonPressed()
{
    return Mireo_Input_System::IsKeyPressed( MireoKey_MouseLeft ) || Mireo_Input_System::IsKeyPressed( MireoKey_MouseRight );
}

void Mireo_Interface::DrawFog( Mireo_Vector_2 xPlace, Mireo_Vector_2 xSize, uint32_t uAlpha )
{
    // The colour leaves the top byte clear for the alpha: 0x7F000000 gives 0x7F304050.
    Mireo_Gadget::DrawBox( xPlace, xSize, uAlpha | INTERFACE_FOG_COLOUR, s_iInterfaceFog, INTERFACE_FOG_REGION );
}
