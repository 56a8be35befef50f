#pragma once

// A window of the tool interface: dialogs, one below the other, under a title by which it is dragged. Places are text cells.

#include "Interface/Mireo_Dialog.h"

class Mireo_Overlay
{
public:
    explicit Mireo_Overlay( std::string xName );

    Mireo_Dialog& AddDialog( Mireo_Dialog::Pointer pxDialog ) { return *m_apxDialogs.emplace_back( std::move( pxDialog ) ); }
    void Close() { m_bClosed = true; } // it goes at the next update
    void SetMinimised( bool bMinimised ) { *m_pbMinimised = bMinimised; }

    const std::string& GetName() const { return m_xName; }
    bool IsMinimised() const { return *m_pbMinimised; }
    Mireo_Vector_2 GetPlace() const { return m_xPlace; }
    Mireo_Vector_2 GetSize() const;

    // Before it is opened.
    int m_iKey = -1;            // to find it by
    bool m_bPinned = false;     // no title; it is never minimised, and stops Ctrl-Tab
    bool m_bBackground = false; // opaque, on fog that reaches to the bottom of the screen; never minimised
    bool m_bHasTitle = true;
    Mireo_Vector_2* m_pxPosition = &m_xOwnPosition; // the caller's are kept up to date; without one it is centred
    bool* m_pbMinimised = &m_bOwnMinimised;

private:
    friend class Mireo_Overlay_System;

    void Open( Mireo_Vector_2 xMinimisedPlace );
    void Move( Mireo_Vector_2 xMinimisedPlace );
    void Update( bool bTakesPointer );
    void Render( uint32_t uAlpha ) const;
    bool IsUnderPointer() const;
    Mireo_Vector_2 GetFullSize() const;
    void AddTitle();

    std::string m_xName;
    Mireo_Dialog::Pointer m_pxTitle;
    std::vector<Mireo_Dialog::Pointer> m_apxDialogs;
    Mireo_Vector_2 m_xOwnPosition = { 1.0f, 2.0f };
    Mireo_Vector_2 m_xPlace = {}; // on its way to where it belongs
    bool m_bOwnMinimised = false;
    bool m_bDragged = false;
    bool m_bClosed = false;
};
