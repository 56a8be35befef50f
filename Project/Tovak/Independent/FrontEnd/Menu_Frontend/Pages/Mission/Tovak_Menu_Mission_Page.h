#pragma once

// The base of the pages that tell how a mission is going, over the paused game, or how it went, after it. They show one player at
// a time. Figures that can't be had leave their items as they are.

#include "Core/Mireo_Maths.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Tovak_PointsOfFame;
class Tovak_Stats;

class Tovak_Menu_Mission_Page : public Tovak_Menu
{
public:
    explicit Tovak_Menu_Mission_Page( bool bInGame ) : m_bInGame( bInGame ) {}

protected:
    int GetNumberOfPlayers() const;
    const Tovak_Stats* FindStats( int iPlayer ) const;
    const Tovak_PointsOfFame* FindPointsOfFame( int iPlayer ) const;

    Mireo_Menu_Item_Text* AddLabel( int iPageText, const Mireo_Vector_2& xPosition, float fSize, int iFormat );
    void AddButtonToSummary(); // for the pages on a layer above it

    const bool m_bInGame;

private:
    uint32_t GetPlayerGuid( int iPlayer ) const;
};
