#pragma once

// The bases of the pages that show online scores. All fetch them from the service, one page at a time, while the player sees that
// he is to wait; any failure is told once, and ends the visit.

#include "Core/Mireo_Maths.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "Multiplayer/Tovak_OnlineScore.h"

class Tovak_Menu_ListBox;

class Tovak_Menu_OnlineScores : public Tovak_Menu
{
public:
    void OnEnter( bool bBack ) override;
    void Update() override;
    void ExitItems( bool bBack ) override; // drops what is on its way
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;

protected:
    using Page = std::optional<std::vector<Tovak_OnlineScore>>;

    void AddStatus( const Mireo_Vector_2& xPosition );
    void ShowList( bool bShow );            // in its place the player is asked to wait
    void Fetch( const std::string& xPage ); // its path and question

    virtual void TakePage( const std::string& xPage ) = 0;
    virtual void Leave() = 0; // after a failure
    virtual bool IsWorthAnotherTry( int /*iResult*/ ) { return false; }
    void Fail();
    virtual void TellOfFailure(); // by a dialog, after which the page is left

    bool IsWaiting() const { return m_eState == STATE_FETCHING; }

    static constexpr int TEXT_NOT_FETCHED = 1533;

    Tovak_Menu_ListBox* m_pxList = nullptr;
    Mireo_Menu_Item_Text* m_pxStatus = nullptr;

private:
    enum State
    {
        STATE_IDLE,
        STATE_FETCHING,
        STATE_FAILED
    };

    State m_eState = STATE_IDLE;
    std::string m_xPage; // what is being fetched
};

// A ranking of all players. Moving on from its first or last row fetches the next rows.
class Tovak_Menu_PagedScores : public Tovak_Menu_OnlineScores
{
public:
    void OnEnter( bool bBack ) override;
    void HandleInput( uint32_t uAction ) override;

protected:
    static constexpr int ROWS_PER_PAGE = 20;

    void AddTable( const Mireo_Vector_2& xPosition, float fHeadingsY ); // the list and its headings

    virtual std::string MakeQuestion( const char* szAbout, int iValue, int iRows ) const = 0;
    void FetchTop();
    void FetchProfile( int iTargetRank, int iRows = ROWS_PER_PAGE ); // the rows around the player's own
    void FetchScore( int iScore, int iTargetRank );                  // the rows around a score
    void SelectRank( int iRank );                                    // or the row next to it

    int GetLowestRank() const;
    int GetHighestRank() const;
    const Tovak_OnlineScore* GetScore( int iRow ) const;
    const Tovak_OnlineScore* GetSelectedScore() const;

    int m_iOwnRank = Tovak_OnlineScore::NO_RANK; // also while another page is shown
    int m_iTargetRank = 0;
};
