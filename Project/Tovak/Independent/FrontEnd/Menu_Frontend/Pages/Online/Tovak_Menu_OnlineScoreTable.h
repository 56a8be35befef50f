/*
 * Completes the paged ranking with its question, its reader for the answer and its way out, and
 * adds jumps to two ranks.
 */
#pragma once

// All players, by the sum of their best scores.

#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_OnlineScores.h"

class Tovak_Menu_OnlineScoreTable : public Tovak_Menu_PagedScores
{
public:
    void Build() override;
    void OnEnter( bool bBack ) override;
    void HandleDataElement( int iData ) override;

private:
    std::string MakeQuestion( const char* szAbout, int iValue, int iRows ) const override;
    void TakePage( const std::string& xPage ) override;
    void Leave() override;

    // Unavailable until a page has held the player's rank.
    Mireo_Menu_Item_Button* m_pxOwnButton = nullptr;
};
