#pragma once

// The open overlays of the tool interface, from front to back, and who has the keyboard. Ctrl+M minimises them, Ctrl-Tab goes
// through them. Mireo_Interface runs it.

#include "Interface/Mireo_Overlay.h"

class Mireo_Overlay_System
{
public:
    static constexpr size_t MAX_OVERLAYS = 10;

    static void Reset();

    static Mireo_Overlay* Open( std::unique_ptr<Mireo_Overlay> pxOverlay ); // at the back; reported and null when all are taken
    static Mireo_Overlay* Find( int iKey );
    static Mireo_Overlay* GetFront();

    static void Update( bool bMenubarOpen );
    static void Render();
    static bool HasTakenInput(); // in the last update

    // For dialogs and gadgets.
    static void SetFocus( Mireo_Gadget* pxGadget ); // null for nobody
    static const Mireo_Gadget* GetFocus();
    static bool ClaimHotKey();                                        // one a frame, and none while a text is typed
    static void ScheduleCallback( std::function<void()> fnCallback ); // for the end of the update, when it may open overlays
    static void SetTooltip( const std::string& xText );               // for this frame

private:
    static void PurgeClosed();
    static float GetBackgroundTop();
    static void HandleKeys();
    static void MoveOverlays();
    static void BringToFront( size_t uIndex );
    static void RenderSwitcher();
    static void RenderTooltip();
};
