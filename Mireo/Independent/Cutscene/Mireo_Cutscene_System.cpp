/*
 * Keeps the level's cutscenes and a list of those that are playing. StoreCutscene takes ownership,
 * and the rest look a cutscene up by name or index. The list of players only borrows its pointers,
 * so a cutscene has to be stopped before it is destroyed. Each change to that list goes through
 * AddCurrentCutscene or RemoveCurrentCutscene, which also renew the flags for the camera and the
 * soundtrack that the subtitles and the letterbox go by.
 */
#include "Cutscene/Mireo_Cutscene_System.h"

#include "ChunkSystem/Mireo_Chunk_Cutscene.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_String.h"
#include "Cutscene/Mireo_Cutscene.h"
#include "Entity/Event/Mireo_ClientEntity_CutsceneController.h"
#include "Entity/Event/Mireo_ServerEntity_CutsceneController.h"
#include "Entity/Mireo_Entity_System.h"
#include "Network/Mireo_Network.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_ScreenQuad.h"

namespace
{
constexpr uint32_t CUTSCENES_BAR_COLOUR = 0xFF000000;

// Each cutscene is an object of its own, so pointers to it stay good while the table grows. An
// index holds only until a removal.
std::vector<std::unique_ptr<Mireo_Cutscene>> s_apxStoredCutscenes;

// Only the first s_iNumberOfCurrentCutscenes entries count; those after them may be left over from
// cutscenes that have stopped.
Mireo_Cutscene* s_apxCurrentCutscenes[Mireo_Cutscene_System::MAX_CURRENT_CUTSCENES];
int s_iNumberOfCurrentCutscenes = 0;

void Cutscenes_DrawBar( float fTop, float fHeight )
{
    Mireo_ScreenQuad xBar;
    xBar.SetRectangle( 0.0f, fTop, static_cast<float>( Mireo_PlatformRender::GetScreenWidth() ), fHeight );
    xBar.SetColour( CUTSCENES_BAR_COLOUR );
    Mireo_PlatformRender::DrawScreenQuad( xBar );
}
}

// ---- Life

void Mireo_Cutscene_System::Initialise()
{
    s_apxStoredCutscenes.reserve( MAX_CUTSCENES );
}

void Mireo_Cutscene_System::Reset()
{
    // This comes first, since the list of players points into the table that is cleared below.
    StopAllCutscenes();
    Mireo_Chunk_Cutscene::ForgetCurrent();
    s_apxStoredCutscenes.clear();
}

void Mireo_Cutscene_System::Shutdown()
{
    Reset();
    // Clearing keeps the table's memory for the next level; this asks for it to be given back.
    s_apxStoredCutscenes.shrink_to_fit();
}

std::unique_ptr<Mireo_Cutscene> Mireo_Cutscene_System::CreateCutscene( const char* szName )
{
    return s_pfnCreateCutscene ? s_pfnCreateCutscene( szName ) : std::make_unique<Mireo_Cutscene>( szName );
}

Mireo_Cutscene* Mireo_Cutscene_System::StoreCutscene( std::unique_ptr<Mireo_Cutscene> pxCutscene )
{
    // The name is read here, so the pointer must not be null. Names are compared without case and
    // stay unique, which is what lets Find return a single answer. A name that is taken is refused
    // without a report.
    if ( !MIREO_VERIFY( std::ssize( s_apxStoredCutscenes ) < MAX_CUTSCENES, "Maximum number of cutscenes exceeded!" ) ||
         Find( pxCutscene->CutsceneName.c_str() ) )
        return nullptr;
    return s_apxStoredCutscenes.emplace_back( std::move( pxCutscene ) ).get();
}

int Mireo_Cutscene_System::FindIndex( const char* szName )
{
    const auto itFound = std::ranges::find_if( s_apxStoredCutscenes, [=]( const auto& pxCutscene ) {
        return Mireo_String::EqualsIgnoreCase( pxCutscene->CutsceneName, szName );
    } );
    return itFound == s_apxStoredCutscenes.end() ? MIREO_INVALID_HANDLE
                                                 : static_cast<int>( itFound - s_apxStoredCutscenes.begin() );
}

Mireo_Cutscene* Mireo_Cutscene_System::Find( const char* szName )
{
    const int iIndex = FindIndex( szName );
    return iIndex == MIREO_INVALID_HANDLE ? nullptr : s_apxStoredCutscenes[iIndex].get();
}

Mireo_Cutscene* Mireo_Cutscene_System::GetCutscene( int iIndex )
{
    if ( !MIREO_VERIFY( iIndex >= 0 && iIndex < std::ssize( s_apxStoredCutscenes ), "Invalid cutscene index." ) )
        return nullptr;
    return s_apxStoredCutscenes[iIndex].get();
}

std::span<const std::unique_ptr<Mireo_Cutscene>> Mireo_Cutscene_System::GetCutscenes()
{
    // The view is good only until a cutscene is stored or removed.
    return s_apxStoredCutscenes;
}

Mireo_Cutscene* Mireo_Cutscene_System::FindAutoStartCameraCutscene( Mireo_Vector_3* pxCameraStart )
{
    const auto itFound = std::ranges::find_if( s_apxStoredCutscenes, []( const auto& pxCutscene ) {
        return pxCutscene->HasFlag( MIREO_CUTSCENE_FLAG_AUTOSTART ) && pxCutscene->HoldsCamera();
    } );
    if ( itFound == s_apxStoredCutscenes.end() )
        return nullptr;
    // Counts on a cutscene that holds the camera having an actor of the camera type, as the result
    // of the search is used directly. When no cutscene is found, the caller's vector is left as it
    // was.
    if ( pxCameraStart )
        *pxCameraStart = ( *std::ranges::find( ( *itFound )->m_apxActors, MIREO_CUTSCENE_ACTOR_CAMERA,
                                               []( const auto& pxActor ) { return pxActor->m_eType; } ) )
                             ->GetStartPoint();
    return itFound->get();
}

// ---- For tools

bool Mireo_Cutscene_System::RenameCutscene( const char* szOldName, const char* szNewName )
{
    Mireo_Cutscene* const pxCutscene = Find( szOldName );
    // As case is ignored, a change of case alone is refused too: "Intro" can't become "INTRO",
    // because the search finds the cutscene itself.
    if ( !pxCutscene || Find( szNewName ) )
        return false;
    pxCutscene->CutsceneName = szNewName;
    return true;
}

void Mireo_Cutscene_System::RemoveCutscene( const char* szName )
{
    const int iIndex = FindIndex( szName );
    if ( !MIREO_VERIFY( iIndex != MIREO_INVALID_HANDLE, "Failed to find cutscene in tree" ) )
        return;

    // Everything that may still point to the cutscene lets go of it before it is destroyed. The
    // last one then fills the gap: of five, removing index 1 makes index 4 the new 1, and the
    // others keep theirs.
    s_apxStoredCutscenes[iIndex]->Stop();
    Mireo_ClientEntity_CutsceneController::Forget( *s_apxStoredCutscenes[iIndex] );
    Mireo_Chunk_Cutscene::ForgetCurrent();
    std::swap( s_apxStoredCutscenes[iIndex], s_apxStoredCutscenes.back() );
    s_apxStoredCutscenes.pop_back();
}

void Mireo_Cutscene_System::RequestCutsceneProfile( int iIndex )
{
    // A bad index is passed over quietly here, unlike in GetCutscene; only a call on a machine
    // that isn't the server is reported.
    if ( !MIREO_VERIFY( Mireo_Network::IsServer(), "Clients shouldn't receive this message." ) || iIndex < 0 ||
         iIndex >= std::ssize( s_apxStoredCutscenes ) || s_bCameraCutsceneActive )
        return;

    const char* const szName = s_apxStoredCutscenes[iIndex]->CutsceneName.c_str();
    // The cutscene isn't started here. The message goes to the first controller that has its name,
    // and without one nothing happens.
    const Mireo_ServerEntity* const pxController =
        Mireo_Entity_System::s_xServerEntities.FindIf( [=]( const Mireo_ServerEntity& xEntity ) {
            const auto* const pxFound = dynamic_cast<const Mireo_ServerEntity_CutsceneController*>( &xEntity );
            return pxFound && Mireo_String::EqualsIgnoreCase( pxFound->GetCutsceneName(), szName );
        } );
    if ( pxController )
        Mireo_Network::SendReliably( Mireo_Network::AllocateMessage( MIREO_MSG_CUTSCENE_PROFILE ), pxController->GetGuid(), 0 );
}

// ---- Those that play

std::span<Mireo_Cutscene* const> Mireo_Cutscene_System::GetCurrentCutscenes()
{
    // This is a view of the list itself, so nothing may start or stop a cutscene while walking
    // through it.
    return { s_apxCurrentCutscenes, static_cast<size_t>( s_iNumberOfCurrentCutscenes ) };
}

void Mireo_Cutscene_System::StopAllCutscenes()
{
    // Stop has to take the cutscene off the list through RemoveCurrentCutscene, or this would
    // never end. The count is read anew each time, so it doesn't matter if one Stop ends several.
    while ( s_iNumberOfCurrentCutscenes > 0 )
        s_apxCurrentCutscenes[s_iNumberOfCurrentCutscenes - 1]->Stop();
}

void Mireo_Cutscene_System::PauseSoundTracks( bool bPause )
{
    for ( Mireo_Cutscene* const pxCutscene : GetCurrentCutscenes() )
        pxCutscene->PauseSoundTrack( bPause );
}

void Mireo_Cutscene_System::ShowSubtitles()
{
    if ( !s_bCameraCutsceneActive )
        return;
    for ( Mireo_Cutscene* const pxCutscene : GetCurrentCutscenes() )
        pxCutscene->ShowCurrentSubtitle();
}

bool Mireo_Cutscene_System::AddCurrentCutscene( Mireo_Cutscene& xCutscene )
{
    // Tested before the write, as the array has no room beyond its maximum. A cutscene that is
    // already on the list isn't noticed, so it must be added once for each removal.
    if ( !MIREO_VERIFY( s_iNumberOfCurrentCutscenes < MAX_CURRENT_CUTSCENES, "too many simultaneous cutscenes" ) )
        return false;

    s_apxCurrentCutscenes[s_iNumberOfCurrentCutscenes++] = &xCutscene;
    OnCurrentCutscenesChanged();
    return true;
}

void Mireo_Cutscene_System::RemoveCurrentCutscene( Mireo_Cutscene& xCutscene )
{
    // The last entry takes the place of the one that goes, so the order isn't kept: A, B, C
    // without A becomes C, B.
    Mireo_Cutscene** const ppxEnd = s_apxCurrentCutscenes + s_iNumberOfCurrentCutscenes;
    Mireo_Cutscene** const ppxFound = std::find( s_apxCurrentCutscenes, ppxEnd, &xCutscene );
    if ( !MIREO_VERIFY( ppxFound != ppxEnd, "failed to find cutscene in active list" ) )
        return;

    *ppxFound = s_apxCurrentCutscenes[--s_iNumberOfCurrentCutscenes];
    OnCurrentCutscenesChanged();
}

// Has to follow every change to the list. The flags are worked out afresh from all who play, so
// when one of two camera cutscenes stops, the camera still counts as held.
void Mireo_Cutscene_System::OnCurrentCutscenesChanged()
{
    s_bCameraCutsceneActive = std::ranges::any_of( GetCurrentCutscenes(), &Mireo_Cutscene::HoldsCamera );
    s_bPlayingSoundTrack = std::ranges::any_of( GetCurrentCutscenes(), &Mireo_Cutscene::HasSoundTrack );
}

// ---- The bars

float Mireo_Cutscene_System::GetLetterboxBarFraction()
{
    const float fScreenAspect = static_cast<float>( Mireo_PlatformRender::GetScreenWidth() ) /
                                static_cast<float>( Mireo_PlatformRender::GetScreenHeight() );
    // The excess is the height of one bar as a part of the picture's height, and the next line
    // turns it into a part of the screen's. For a picture of 2.4 on a screen of 1.6 it is (1.5 -
    // 1) / 2 = 0.25, and 0.25 / 1.5 gives a sixth for each bar, with two thirds left for the
    // picture.
    const float fExcess = ( s_fLetterboxAspect / fScreenAspect - 1.0f ) * 0.5f;
    return std::max( fExcess / ( 2.0f * fExcess + 1.0f ), 0.0f ); // a screen that is wider than the picture needs none
}

bool Mireo_Cutscene_System::IsLetterboxActive()
{
    // The cutscene with the letterbox flag need not be the one that holds the camera.
    return s_bCameraCutsceneActive && std::ranges::any_of( GetCurrentCutscenes(), []( const Mireo_Cutscene* pxCutscene ) {
               return pxCutscene->HasFlag( MIREO_CUTSCENE_FLAG_LETTERBOX );
           } );
}

void Mireo_Cutscene_System::DrawLetterbox()
{
    // The game's function replaces the bars altogether. Neither way asks IsLetterboxActive, so
    // that is up to the caller.
    if ( s_pfnDrawCameraEffects )
        return s_pfnDrawCameraEffects();

    const float fScreenHeight = static_cast<float>( Mireo_PlatformRender::GetScreenHeight() );
    const float fBarHeight = fScreenHeight * GetLetterboxBarFraction();
    Cutscenes_DrawBar( 0.0f, fBarHeight );
    Cutscenes_DrawBar( fScreenHeight - fBarHeight, fBarHeight );
    Mireo_PlatformRender::FlushScreenQuads();
}
