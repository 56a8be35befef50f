// The tool interface, which nothing in the game starts.

#include "Driver/Driver.h"

#include "Interface/Mireo_Cursor.h"
#include "Interface/Mireo_Interface.h"
#include "Interface/Mireo_Menubar_System.h"
#include "Interface/Mireo_Overlay_System.h"
#include "Rendering/Mireo_TextureManagement.h"

namespace
{
class Driver_Tools final : public Driver_Scene
{
public:
    Driver_Tools()
    {
        using Dialog = Mireo_Dialog;
        Mireo_Interface::Initialise();
        const int iArrow = Mireo_TextureManagement::FindTexture( "\\tools\\arrow.dds" );
        const auto fnCount = [this] { ++m_iPresses; };

        auto pxValues = std::make_unique<Mireo_Overlay>( "Values" );
        pxValues->m_pxPosition = &m_xPosition;
        pxValues->AddDialog( Dialog::Int( "Count", m_iCount, -20, 20 ) ).m_xTooltip = "The second button takes ten steps";
        pxValues->AddDialog( Dialog::Float( "Speed", m_fSpeed, 0, 100, 0.5f, "%.1f" ) );
        pxValues->AddDialog( Dialog::Text( "Label", m_xText, 12 ) );
        pxValues->AddDialog( Dialog::Flags( "Flags", m_uFlags, 6 ) );
        pxValues->AddDialog( Dialog::Button( "Press", fnCount, Mireo_Key_Combination( 'p', 0, Mireo_Key_Combination::SHIFT ) ) );
        pxValues->AddDialog( Dialog::StringList( m_axEntries, m_iSelected, 2, 10 ) );
        pxValues->AddDialog( Dialog::Angle( "Angle", m_fAngle, -180, 180, 5 ) );
        pxValues->AddDialog( Dialog::ColourComponent( "Green", m_fGreen ) );
        pxValues->AddDialog( Dialog::Ranged( m_fAngle, m_fGreen, m_fSpeed ) ).Add<Mireo_Gadget_Bar>( m_fSpeed, 0.0f, 2.0f, 8.0f );
        pxValues->AddDialog( Dialog::Toggle( "Icon", m_bIcon ) );
        pxValues->AddDialog( Dialog::Icon( iArrow, 10 * 25 + 7, m_bIcon ) );
        pxValues->AddDialog( Dialog::Image( iArrow, { 32, 32 }, { 0, 0, 32, 32 }, fnCount ) );
        Mireo_Overlay_System::Open( std::move( pxValues ) );

        auto pxEcho = std::make_unique<Mireo_Overlay>( "Echo" );
        pxEcho->AddDialog( Dialog::LiveLabel( m_xText ) );
        Mireo_Overlay_System::Open( std::move( pxEcho ) );

        Mireo_Menubar_System::AddMenu( Mireo_Menubar_System::ReserveSection(), "Tools" )->m_axEntries = {
            { "Press", fnCount, {}, [this] { return m_iPresses > 0; } }, { "Never", fnCount, [] { return false; } }
        };
    }
    ~Driver_Tools() override { Mireo_Interface::Shutdown(); }

    void Update() override { Mireo_Interface::Update(); }
    void Render() override
    {
        Mireo_Interface::Render();
        Mireo_Cursor::Draw();
    }

    void Print() const
    {
        const Mireo_Overlay* const pxFront = Mireo_Overlay_System::GetFront();
        Driver::Print( "count %d, speed %.2f, text '%s', flags %u, presses %d, entry %d", m_iCount, m_fSpeed, m_xText.c_str(),
                       m_uFlags, m_iPresses, m_iSelected );
        if ( pxFront )
            Driver::Print( "front %s at %.0f %.0f, %s", pxFront->GetName().c_str(), pxFront->GetPlace().x, pxFront->GetPlace().y,
                           Mireo_Interface::IsActive() ? "active" : "idle" );
    }

private:
    Mireo_Vector_2 m_xPosition = { 2, 4 };
    int m_iCount = 0, m_iPresses = 0, m_iSelected = 0;
    float m_fSpeed = 1, m_fAngle = 1, m_fGreen = 0.5f;
    uint32_t m_uFlags = 1;
    bool m_bIcon = false;
    std::string m_xText = "a";
    std::vector<std::string> m_axEntries = { "first", "second", "third" };
};
}

DRIVER_WORD( "tools", "", "the tool interface in place of the game, with a dialog of every kind" )
{
    Driver::SetScene( nullptr );
    Driver::SetScene( std::make_unique<Driver_Tools>() );
}

DRIVER_WORD( "print tools", "", "the values behind its dialogs, and the overlay in front" )
{
    const auto* const pxTools = dynamic_cast<const Driver_Tools*>( Driver::GetScene() );
    if ( !pxTools )
        throw Driver_Failure( "the tools aren't open" );
    pxTools->Print();
}

DRIVER_WORD( "to cell", "COLUMN ROW", "moves the pointer to that text cell; one frame" )
{
    const Mireo_Vector_2 xWay = Mireo_Vector_2{ xArguments.Float(), xArguments.Float() } - Mireo_Cursor::GetTextPosition();
    const Mireo_Vector_2 xCounts = Mireo_Interface::GetScreenSize() / Mireo_Cursor::COUNTS_ACROSS_SCREEN;
    Mireo_Cursor::MoveBy( xWay.x / xCounts.x, xWay.y / xCounts.y );
    Driver::Frame();
}
