#pragma once

// The player's own online scores: a row for each operation, and their sum. A row leads to the table of all players.

#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_OnlineScores.h"

class Tovak_Menu_MissionScoreList : public Tovak_Menu_OnlineScores
{
public:
    void Build() override;
    void OnEnter( bool bBack ) override;
    void HandleDataElement( int iData ) override;

private:
    void TakePage( const std::string& xPage ) override;
    void Leave() override;
    bool IsWorthAnotherTry( int iResult ) override;

    void FetchNext();
    void ShowSum();

    std::vector<int> m_aiOperations;
    size_t m_uFetched = 0;
    int m_iTries = 0;
    int64_t m_lSum = 0;
    std::array<Mireo_UnicodeChar, 80> m_wszProgress = {};
};
