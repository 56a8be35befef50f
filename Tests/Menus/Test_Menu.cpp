/*
 * Works a menu frame by frame with keys, pointer and a mouse axis, and checks which item is
 * selected, which callbacks ran and in which frame an action came. The fixture's callbacks capture
 * nothing, so they add their numbers to a static list, which is emptied for each test. Input goes
 * in through m_xPlayer, or through Hold where frames are counted. The last two tests need no menu:
 * they check a flashing colour and the edges that stop the cursor.
 */
#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_Keys.h"
#include "Input/Mireo_PC_Input.h"
#include "Interface/Mireo_Cursor.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Menus/Mireo_Menu_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Support/Test_MenuPlayer.h"
#include "Support/Test_Support.h"

namespace
{
using testing::AllOf;
using testing::ElementsAre;
using testing::Ge;
using testing::IsEmpty;
using testing::Le;

// Five buttons in a column, each a tenth of the screen high, linked up and down in a ring.
class Menu : public testing::Test
{
protected:
    Menu()
    {
        s_aiCalls.clear();
        for ( int i = 0; i < 5; ++i )
        {
            m_apxButtons[i] = m_xMenu.Add<Mireo_Menu_Item_SpriteButton>( Call( i ) );
            m_apxButtons[i]->SetRectangle( { 0.25f, 0.1f * static_cast<float>( i ) }, { 0.5f, 0.1f } );
        }
        // A second loop, as the links need all five pointers. Adding 4 steps back without going
        // below zero: button 0 gets (0 + 4) % 5 = 4 above it and 1 below.
        for ( int i = 0; i < 5; ++i )
            m_apxButtons[i]->SetLinks( m_apxButtons[( i + 4 ) % 5], m_apxButtons[( i + 1 ) % 5], nullptr, nullptr );
    }

    static Mireo_Menu_Callback Call( int iArgument )
    {
        return { []( int iCalled ) { s_aiCalls.push_back( iCalled ); }, iArgument };
    }

    long GetSelected() const { return std::ranges::find( m_apxButtons, m_xMenu.GetSelectedItem() ) - m_apxButtons.begin(); }

    // The frames, counted from the press, in which the key gives an action.
    std::vector<int> Hold( int iKey, int iFrames )
    {
        std::vector<int> aiFrames;
        Mireo_PC_Input::KeyDown( iKey );
        for ( int iFrame = 0; iFrame < iFrames; ++iFrame )
        {
            m_xPlayer.RunFrames();
            if ( Mireo_Menu_System::GetActions() != 0 )
                aiFrames.push_back( iFrame );
        }
        // The release gets a frame of its own, so that the next press of the same key can be told
        // from this one held on.
        Mireo_PC_Input::KeyUp( iKey );
        m_xPlayer.RunFrames();
        return aiFrames;
    }

    static inline std::vector<int> s_aiCalls;
    Mireo_Menu m_xMenu;
    std::array<Mireo_Menu_Item_SpriteButton*, 5> m_apxButtons{};
    Test_MenuPlayer m_xPlayer{ m_xMenu };
};

TEST_F( Menu, OpensOnItsFirstEligibleItemUnlessItHasADefault )
{
    m_apxButtons[0]->m_bSelectable = false;
    m_xPlayer.RunFrames();
    EXPECT_EQ( GetSelected(), 1 );

    Mireo_Menu xOther;
    // The default is taken up at once: one step down from 3 gives 4, where a step from button 1
    // would give 2. The second call names an item of another menu and must change nothing.
    m_xMenu.SetDefaultItem( m_apxButtons[3] );
    m_xMenu.SetDefaultItem( xOther.Add<Mireo_Menu_Item_Sprite>() );
    m_xPlayer.Tap( MireoKey_Down );
    EXPECT_EQ( GetSelected(), 4 );
    // Going away and coming back opens the menu anew, on its default and not on the 4 it was left
    // at.
    for ( Mireo_Menu* pxMenu : { &xOther, &m_xMenu } )
    {
        Mireo_Menu_System::SetMenu( pxMenu );
        m_xPlayer.RunFrames();
    }
    EXPECT_EQ( GetSelected(), 3 );
    EXPECT_FALSE( xOther.IsActive() );
}

TEST_F( Menu, HeldKeysRepeatAfterADelayButForSelectAndBack )
{
    m_xPlayer.WaitForMenu();
    // The first repeat comes about 65 frames after the press and the others about 10 apart; the
    // ranges widen by a frame each time. Four actions take the selection from 0 to 4.
    EXPECT_THAT( Hold( MireoKey_Down, 95 ),
                 ElementsAre( 0, AllOf( Ge( 65 ), Le( 66 ) ), AllOf( Ge( 75 ), Le( 77 ) ), AllOf( Ge( 85 ), Le( 88 ) ) ) );
    EXPECT_EQ( GetSelected(), 4 );
    EXPECT_THAT( Hold( MireoKey_Escape, 95 ), ElementsAre( 0 ) );
    EXPECT_THAT( Hold( MireoKey_Enter, 95 ), ElementsAre( 0 ) );
    EXPECT_THAT( s_aiCalls, ElementsAre( 4 ) );
}

TEST_F( Menu, WhatIsHeldIsNotForAMenuThatCameMeanwhile )
{
    Mireo_Menu xNext;
    xNext.Add<Mireo_Menu_Item_SpriteButton>( Call( 30 ) )->SetRectangle( { 0.0f, 0.0f }, { 1.0f, 1.0f } );
    m_xPlayer.WaitForMenu();
    m_xPlayer.Point( { 0.5f, 0.05f } );
    for ( const int iKey : { MireoKey_Down, MireoKey_Enter, MireoKey_MouseLeft } )
    {
        Mireo_Menu_System::SetMenu( &m_xMenu );
        m_xPlayer.RunFrames();
        Mireo_PC_Input::KeyDown( iKey );
        Mireo_Menu_System::SetMenu( &xNext );
        m_xPlayer.RunFrames();
        // This finds the key down already, so it is no new press, and 150 frames are well past the
        // delay of the repeat. Hold lets go at the end, and the press after it counts at once.
        EXPECT_THAT( Hold( iKey, 150 ), IsEmpty() );
        EXPECT_THAT( Hold( iKey, 5 ), ElementsAre( 0 ) ) << iKey;
    }
}

TEST_F( Menu, WithoutAPauseNothingIsDecidedWhereSomethingCanBeLost )
{
    for ( const int iKey : { MireoKey_Enter, MireoKey_MouseLeft, MireoKey_Escape, MireoKey_Down } )
    {
        for ( const bool bCanLose : { false, true } )
        {
            Mireo_Menu xNext;
            xNext.m_bCanLose = bCanLose;
            Mireo_Menu_System::SetMenu( &xNext );
            m_xPlayer.RunFrames();
            int iPresses = 0; // six a second
            // A round takes 16 frames: 5 held, 1 for the release and 10 of waiting. The first
            // press that gives an action ends the loop, so 0 means that the first one counted and
            // 30 that none did.
            while ( iPresses < 30 && Hold( iKey, 5 ).empty() )
            {
                m_xPlayer.RunFrames( 10 );
                ++iPresses;
            }
            EXPECT_EQ( iPresses, bCanLose && iKey != MireoKey_Down ? 30 : 0 ) << iKey;
            m_xPlayer.WaitForMenu();
            EXPECT_THAT( Hold( iKey, 5 ), ElementsAre( 0 ) );
        }
    }
}

TEST_F( Menu, AnAxisActsWhenItIsPushedFarEnough )
{
    const Mireo_Menu_Axis axAxes[] = { { MireoAxis_MouseY, MIREO_MENU_INPUT_DOWN, MIREO_MENU_INPUT_UP } };
    Mireo_Menu_System::SetAxes( axAxes );
    m_xPlayer.WaitForMenu();
    std::vector<long> aiSelected;
    // 3 counts are 0.59 and too little; 5 are 0.98 and enough. The second 5 is still the same
    // push, and the axis has to come back to 0 before it acts that way again. The last push goes
    // the other way, from 2 to 1.
    for ( const int iCounts : { 3, 5, 5, 0, 5, 0, -5 } ) // 5.12 counts a frame read as 1
    {
        Mireo_PC_Input::MoveMouse( 0, iCounts );
        m_xPlayer.RunFrames();
        aiSelected.push_back( GetSelected() );
    }
    EXPECT_THAT( aiSelected, ElementsAre( 0, 1, 1, 1, 2, 2, 1 ) );
}

TEST_F( Menu, MovesPassOverWhatIsNotEligible )
{
    m_apxButtons[1]->m_bHidden = true;
    m_apxButtons[2]->m_bEnabled = false;
    m_apxButtons[3]->m_bSelectable = false;
    m_xPlayer.Tap( MireoKey_Down );
    EXPECT_EQ( GetSelected(), 4 );

    m_apxButtons[4]->m_pxLeft = m_apxButtons[1]; // a dead end
    m_xPlayer.Tap( MireoKey_Left );
    m_apxButtons[1]->m_pxLeft = m_apxButtons[2]; // a ring that never comes back
    m_apxButtons[2]->m_pxLeft = m_apxButtons[1];
    m_xPlayer.Tap( MireoKey_Left );
    // Neither search finds an eligible item, so the selection stays. The second has to end by
    // itself, as its ring doesn't lead back to the button it started from.
    EXPECT_EQ( GetSelected(), 4 );
}

TEST_F( Menu, CallsBackOnceWhenTheHighlightComesAndGoes )
{
    m_apxButtons[1]->m_xHighlightCallback = Call( 10 );
    m_apxButtons[1]->m_xUnhighlightCallback = Call( 11 );
    m_xPlayer.Tap( MireoKey_Down );
    m_xPlayer.Tap( MireoKey_Down );
    EXPECT_THAT( s_aiCalls, ElementsAre( 10, 11 ) );
}

TEST_F( Menu, ThePointerFindsWhatShowsUnderIt )
{
    struct OnTop : Mireo_Menu_Item_SpriteButton
    {
        bool IsOnTop() const override { return true; }
    };
    auto* pxOnTop = m_xMenu.Add<OnTop>();
    pxOnTop->m_xCallback = Call( 20 );
    pxOnTop->SetRectangle( { 0.6f, 0.0f }, { 0.2f, 0.5f } );
    m_xMenu.Add<Mireo_Menu_Item_SpriteButton>( Call( 21 ) )->SetRectangle( { 0.7f, 0.0f }, { 0.2f, 0.5f } );
    m_apxButtons[4]->m_xPosition = m_apxButtons[1]->m_xPosition;
    m_apxButtons[4]->m_bHidden = true;
    m_apxButtons[3]->m_bEnabled = false;
    m_xPlayer.WaitForMenu();

    // The first place is button 1, with the hidden button 4 on the same spot. The second is empty,
    // the third is the disabled button 3. The last lies on button 2, on the one with call 21 and
    // on pxOnTop, which wins although it was added before 21.
    for ( const Mireo_Vector_2 xPlace : { Mireo_Vector_2{ 0.3f, 0.15f }, { 0.1f, 0.9f }, { 0.3f, 0.35f }, { 0.72f, 0.25f } } )
        m_xPlayer.Click( xPlace );
    EXPECT_THAT( s_aiCalls, ElementsAre( 1, 20 ) );
}

TEST_F( Menu, ARestingPointerLeavesTheKeysAlone )
{
    m_xPlayer.RunFrames();
    m_xPlayer.Point( { 0.5f, 0.25f } );
    m_xPlayer.Tap( MireoKey_Down );
    m_xPlayer.Point( { 0.5f, 0.25f } );
    EXPECT_EQ( GetSelected(), 3 );

    // The same place is another pixel at another size, and still mustn't count as a move that
    // takes the selection back to button 2. The size is set back because the cursor's test reckons
    // with 1024 by 768.
    Mireo_PlatformRender::SetScreenSize( 800, 600 );
    m_xPlayer.Point( { 0.5f, 0.25f } );
    Mireo_PlatformRender::SetScreenSize( 1024, 768 );
    EXPECT_EQ( GetSelected(), 3 );
}

TEST_F( Menu, IsForgottenWhenItIsDestroyed )
{
    auto pxOther = std::make_unique<Mireo_Menu>();
    Mireo_Menu_System::SetMenu( pxOther.get() );
    m_xPlayer.RunFrames();
    pxOther.reset();
    m_xPlayer.Tap( MireoKey_Enter );
    EXPECT_EQ( Mireo_Menu_System::GetCurrentMenu(), nullptr );
}

TEST( MenuFlash, GoesBetweenItsTwoColours )
{
    // Without smoothing, the first half of a period has the second colour: 1.2 is 0.2 into the
    // third period and under 0.25, 1.3 is not. In the smooth cases the sine without its sign is
    // the share of the second colour: 0.2 brings red from 0x00 to 0x33 and green from 0x64 to
    // 0x50.
    const struct
    {
        bool m_bSmooth;
        float m_fPeriod, m_fTime;
        uint32_t m_uColour;
    } axCases[] = {
        { false, 0.5f, 1.2f, 0x80FF0010 },   { false, 0.5f, 1.3f, 0xFF006410 },
        { false, 0.1f, 0.06f, 0x80FF0010 }, // its period is 0.15
        { true, 0.5f, 0.0f, 0xFF006410 },    { true, 0.5f, 0.7854f, 0x80FF0010 },
        { true, 0.5f, 1.6715f, 0xE6335010 }, // the sine is -0.2
    };
    for ( const auto& xCase : axCases )
    {
        Mireo_Menu_Flash xFlash;
        xFlash.Set( true, xCase.m_bSmooth, xCase.m_fPeriod );
        EXPECT_EQ( xFlash.GetColour( 0xFF006410, 0x80FF0010, xCase.m_fTime ), xCase.m_uColour ) << xCase.m_fTime;
    }
}

TEST( Cursor, StopsAtTheEdgesOfTheScreen )
{
    const Mireo_Vector_2 xStart = Mireo_Cursor::GetPosition();
    // The screen is 512 of the cursor's units either way, so 600 reaches an edge from wherever it
    // stands. From there 128 is a quarter of the 1024 pixels, which leaves 768, and 256 is half of
    // the 768 pixels.
    Mireo_Cursor::MoveBy( 600.0f, -600.0f );
    Mireo_Cursor::MoveBy( -128.0f, 256.0f );
    int iX, iY;
    Mireo_Cursor::GetPixelPosition( iX, iY );
    EXPECT_EQ( std::pair( iX, iY ), std::pair( 768, 384 ) );
    Mireo_Cursor::MoveTo( xStart );
}
}
