// Whatever has a class in the catalogue is checked here, in every set that it belongs to.

#include "Game/Tovak_Game_Mode.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Support/Test_Menus.h"

#include <set>

namespace
{
// Those of the buttons, the keys and the page itself.
std::vector<Tovak_Menu_Operation> GetOperations( const Tovak_Menu& xPage )
{
    // Collects from the page each operation that could move the player elsewhere. A button counts
    // if it is selectable and its callback is the function that MakeOperation binds; the
    // callback's argument is then the packed operation itself. Buttons with another callback are
    // passed over, since their argument need not be an operation.
    std::vector<Tovak_Menu_Operation> axOperations;
    const auto pfnDoOperation = Tovak_Menu_System::MakeOperation( TOVAK_MENU_OP_DATA ).m_pfnFunction;
    for ( const auto& pxItem : xPage.m_pxMenu->GetItems() )
    {
        const auto* const pxButton = dynamic_cast<const Mireo_Menu_Item_Button*>( pxItem.get() );
        if ( pxButton && pxButton->m_bSelectable && pxButton->m_xCallback.m_pfnFunction == pfnDoOperation )
            axOperations.emplace_back( uint32_t( pxButton->m_xCallback.m_iArgument ) );
    }
    for ( const auto& xOperation : xPage.m_axStandardCallbacks )
    {
        if ( xOperation )
            axOperations.push_back( *xOperation );
    }
    for ( const auto& xOperation : { xPage.m_xAutoOperationOnEnter, xPage.m_xAutoOperationOnExit } )
    {
        if ( xOperation )
            axOperations.push_back( *xOperation );
    }
    return axOperations;
}

std::vector<int> GetTargets( const Tovak_Menu& xPage, Tovak_Menu_Operation xOperation )
{
    switch ( xOperation.GetCode() )
    {
    // BACK and NEXT carry no target of their own, so the page's own fields supply it. An unset one
    // comes back as it is and fails in CheckTargets, because a button that goes back needs
    // somewhere to go.
    case TOVAK_MENU_OP_BACK: return { xPage.m_eBackMenu };
    case TOVAK_MENU_OP_NEXT: return { xPage.m_eNextMenu };
    case TOVAK_MENU_OP_GOTO:
    case TOVAK_MENU_OP_GOTO_BACK:
    case TOVAK_MENU_OP_DATA_GOTO:
    case TOVAK_MENU_OP_PUSH_LAYER:
    case TOVAK_MENU_OP_DATA_PUSH_LAYER: return { xOperation.GetTarget() };
    // Both outcomes are packed into the data, one menu id in each byte. A side that holds
    // TOVAK_MENU_NONE is dropped, so it isn't checked as a target.
    case TOVAK_MENU_OP_CONDITIONAL: {
        std::vector<int> aiTargets = { xOperation.GetDataLowByte(), xOperation.GetDataHighByte() };
        std::erase( aiTargets, TOVAK_MENU_NONE );
        return aiTargets;
    }
    default: return {};
    }
}

// A target that is in the set but has no class yet passes: the button is a dead end until then.
void CheckTargets( const Tovak_Menu& xPage )
{
    for ( const Tovak_Menu_Operation xOperation : GetOperations( xPage ) )
    {
        for ( const int iTarget : GetTargets( xPage, xOperation ) )
        {
            const Tovak_Menu_Info* const pxTarget = Tovak_Menu_Catalogue::Find( iTarget );
            // The & binds tighter than the &&, so this asks for an entry in the catalogue whose
            // sets overlap the open one. The null test comes first and guards the read.
            EXPECT_TRUE( pxTarget && pxTarget->m_uSets & Tovak_Menu_System::GetOpenSet() )
                << "operation " << int( xOperation.GetCode() ) << " leads to " << iTarget << ", which is not in the set";
        }
    }
}

void CheckEscape( const Tovak_Menu& xPage )
{
    // Pages where Escape does nothing, and transit pages, need no callback. For the others the
    // kind of key picks the one slot that has to be filled.
    const Tovak_Menu_BackKey eKind = xPage.GetBackKeyKind();
    if ( eKind == TOVAK_MENU_BACK_KEY_NOTHING || xPage.IsTransit() )
        return;
    EXPECT_TRUE(
        xPage.m_axStandardCallbacks[eKind == TOVAK_MENU_BACK_KEY_BACK ? TOVAK_MENU_CALLBACK_BACK : TOVAK_MENU_CALLBACK_FORWARD] )
        << "Escape has no callback to run";
}

// Walks the links between items depth first. The failed insert of an item met before ends the
// recursion, which matters because links usually run in circles: down from one button and up again
// leads back to it.
void Follow( const Mireo_Menu_Item* pxItem, std::set<const Mireo_Menu_Item*>& xReached )
{
    if ( !pxItem || !xReached.insert( pxItem ).second )
        return;
    for ( const Mireo_Menu_Item* pxNext : { pxItem->m_pxUp, pxItem->m_pxDown, pxItem->m_pxLeft, pxItem->m_pxRight } )
        Follow( pxNext, xReached );
}

void CheckButtons( const Mireo_Menu& xMenu )
{
    std::set<const Mireo_Menu_Item*> xReached;
    Follow( xMenu.GetDefaultItem(), xReached );
    for ( const auto& pxItem : xMenu.GetItems() )
    {
        const auto* const pxButton = dynamic_cast<const Mireo_Menu_Item_Button*>( pxItem.get() );
        if ( !pxButton || !pxButton->IsEligible() )
            continue;

        // A null text is taken as an empty one. find_first_not_of gives npos for an empty caption
        // and for one of spaces alone, so both fail.
        const std::u16string xCaption = pxButton->GetText() ? pxButton->GetText() : u"";
        EXPECT_NE( xCaption.find_first_not_of( u' ' ), xCaption.npos ) << "a button has no caption";
        EXPECT_TRUE( xReached.contains( pxButton ) ) << "the keys don't lead to " << testing::PrintToString( xCaption );
        EXPECT_TRUE( xMenu.GetDefaultItem() && xMenu.GetDefaultItem()->IsEligible() ) << "the first item can't be selected";
    }
}
}

class EveryPage : public Test_Menus, public testing::WithParamInterface<Tovak_Menu_Set>
{
};

TEST_P( EveryPage, IsSoundAsItIsBuilt )
{
    Tovak_Game_Mode::SetGameModeType( TOVAK_GAME_MODE_SINGLE_PLAYER );
    Tovak_Menu_System::OpenSet( GetParam() );
    EXPECT_NO_REPORTS();

    for ( const Tovak_Menu_Info& xInfo : Tovak_Menu_Catalogue::GetAll() )
    {
        const Tovak_Menu* const pxPage = Tovak_Menu_System::FindMenu( xInfo.m_eId );
        // A page has to exist exactly when its entry has a creator and belongs to this set; a page
        // too many fails as well as one too few. Being an ASSERT, the first mismatch ends the run
        // for the set.
        ASSERT_EQ( pxPage != nullptr, xInfo.m_pfnCreate && xInfo.m_uSets & GetParam() );
        if ( !pxPage )
            continue;

        SCOPED_TRACE( "menu " + std::to_string( xInfo.m_eId ) );
        CheckTargets( *pxPage );
        CheckEscape( *pxPage );
        CheckButtons( *pxPage->m_pxMenu );
        Test_KeepPicture( DrawFrame( [pxPage] { pxPage->m_pxMenu->Render(); } ), "page" + std::to_string( xInfo.m_eId ) );
        // Asked again for each page, within the trace, so that a report is laid to the page that
        // caused it.
        EXPECT_NO_REPORTS();
    }
}

INSTANTIATE_TEST_SUITE_P( Sets, EveryPage,
                          testing::Values( TOVAK_MENU_SET_FRONT_END, TOVAK_MENU_SET_IN_GAME, TOVAK_MENU_SET_INTERMAP,
                                           TOVAK_MENU_SET_POST_MISSION, TOVAK_MENU_SET_REENTRY ) );
