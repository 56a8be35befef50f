/*
 * Picks the photons that matter most to a box and holds them in one shared current solution, which
 * the static getters read. Candidates are weighed by their falloff at a centre times their colour,
 * sorted, and cut to a limit. An object of the class keeps its own copy of the static part, which
 * Apply puts back into the shared solution before it adds dynamic photons. So Compute, Apply or
 * Update has to come before the getters, and the next such call changes what they give.
 */
#include "Light/Mireo_LightingSolution.h"

#include "Light/Mireo_Lighting_System.h"
#include "Light/Mireo_Photon.h"

namespace
{
struct Mireo_CurrentSolution
{
    std::span<Mireo_WeightedPhoton> GetHeld() { return { m_axPhotons, m_uCount }; }

    Mireo_WeightedPhoton m_axPhotons[MIREO_MAX_CURRENT_PHOTONS];
    uint32_t m_uCount = 0;
    float m_fLightScale = 1.0f;
};
Mireo_CurrentSolution s_xCurrentSolution;

// When the list is full it takes the place of the weakest, if it is stronger.
void Solution_Hold( const Mireo_WeightedPhoton& xCandidate )
{
    Mireo_CurrentSolution& xSolution = s_xCurrentSolution;
    if ( xSolution.m_uCount < MIREO_MAX_CURRENT_PHOTONS )
    {
        xSolution.m_axPhotons[xSolution.m_uCount++] = xCandidate;
        return;
    }

    // The whole array may be searched, as it is full by now.
    Mireo_WeightedPhoton& xWeakest = *std::ranges::min_element( xSolution.m_axPhotons, {}, &Mireo_WeightedPhoton::m_fWeight );
    if ( xWeakest.m_fWeight < xCandidate.m_fWeight )
        xWeakest = xCandidate;
}

void Solution_Offer( const Mireo_Photon& xPhoton, const Mireo_AABB& xBox, const Mireo_Vector_3& xCentre )
{
    if ( ( xPhoton.m_uFlags & Mireo_Photon::FLAG_HAS_BOX ) && !xPhoton.m_xBox.Overlaps( xBox ) )
        return;

    const auto& [fRed, fGreen, fBlue] = xPhoton.m_xColour;
    const float fFalloff = xPhoton.GetFalloff( xCentre );
    // A static dark photon takes no place in the list but dims. A falloff of 0.5 with a red of 0.8
    // gives a scale of 0.6; another that gives 0.7 changes nothing, as the darkest counts and they
    // don't add up.
    if ( ( xPhoton.m_uFlags & Mireo_Photon::FLAG_DARK ) && ( xPhoton.m_uFlags & Mireo_Photon::FLAG_STATIC ) )
    {
        float& fScale = s_xCurrentSolution.m_fLightScale;
        fScale = std::min( fScale, std::max( 0.0f, 1.0f - fFalloff * fRed ) );
        return;
    }

    const float fWeight = fFalloff * ( fRed + fGreen + fBlue );
    Solution_Hold( { &xPhoton, std::isnan( fWeight ) ? 0.0f : fWeight } ); // what is no number can't be sorted
}
}

void Mireo_LightingSolution::Compute( const Mireo_AABB& xBox, const Mireo_Vector_3& xCentre, bool bIncludeStaticPhotons,
                                      bool bIncludeDynamicPhotons, uint32_t uMaxNumberOfPhotons, bool bRestart )
{
    MIREO_ASSERT( bIncludeDynamicPhotons || bIncludeStaticPhotons, "must request at least one type of photon" );
    if ( bRestart )
        ClearCurrent();

    if ( bIncludeDynamicPhotons )
    {
        Mireo_Photon::s_xDynamicPhotons.ForEach( [&]( const Mireo_Photon& xPhoton ) {
            if ( ( xPhoton.m_uFlags & Mireo_Photon::FLAG_ACTIVE ) && xPhoton.m_fRange > 0.0f &&
                 SphereTouchesBox( xBox, xPhoton, xPhoton.m_fRange ) )
                Solution_Offer( xPhoton, xBox, xCentre );
        } );
    }
    if ( bIncludeStaticPhotons && Mireo_Photon::s_bStaticPhotonsLight )
    {
        // The static photons below set the scale anew. A call for dynamic ones alone leaves it,
        // which Apply needs.
        s_xCurrentSolution.m_fLightScale = 1.0f;
        Mireo_Photon::s_pxStaticPhotonTree.TestBox( xBox, [&]( uint16_t usIndex ) {
            Solution_Offer( Mireo_Photon::s_pxStaticPhotonStorage[usIndex], xBox, xCentre );
            return true;
        } );
    }

    // Sorted before the cut, so that the weakest go. Without a restart the new photons compete
    // here with those already held.
    std::ranges::sort( s_xCurrentSolution.GetHeld(), std::greater(), &Mireo_WeightedPhoton::m_fWeight );
    s_xCurrentSolution.m_uCount = std::min( s_xCurrentSolution.m_uCount, uMaxNumberOfPhotons );
}

void Mireo_LightingSolution::ClearCurrent()
{
    s_xCurrentSolution.m_uCount = 0;
    s_xCurrentSolution.m_fLightScale = 1.0f;
}

std::span<const Mireo_WeightedPhoton> Mireo_LightingSolution::GetPhotons()
{
    return s_xCurrentSolution.GetHeld();
}

float Mireo_LightingSolution::GetTotalWeight()
{
    float fTotal = 0.0f;
    for ( const Mireo_WeightedPhoton& xHeld : GetPhotons() )
        fTotal += xHeld.m_fWeight;
    return fTotal;
}

float Mireo_LightingSolution::GetLightScale()
{
    return s_xCurrentSolution.m_fLightScale;
}

Mireo_Vector_3 Mireo_LightingSolution::GetColour( const Mireo_Photon& xPhoton )
{
    // Dark lights dim what is static; dynamic photons keep their colour.
    return xPhoton.m_uFlags & Mireo_Photon::FLAG_STATIC ? xPhoton.m_xColour * GetLightScale() : xPhoton.m_xColour;
}

float Mireo_LightingSolution::GetAmbientRed()
{
    return Mireo_Lighting_System::GetAmbientColour().m_fRed * GetLightScale();
}

float Mireo_LightingSolution::GetAmbientGreen()
{
    return Mireo_Lighting_System::GetAmbientColour().m_fGreen * GetLightScale();
}

float Mireo_LightingSolution::GetAmbientBlue()
{
    return Mireo_Lighting_System::GetAmbientColour().m_fBlue * GetLightScale();
}

void Mireo_LightingSolution::GetLightAtPoint( const Mireo_Vector_3& xPoint, Mireo_LightAtPoint& xLight )
{
    xLight = {};
    bool bFoundStrongest = false;
    for ( const Mireo_WeightedPhoton& xHeld : GetPhotons() )
    {
        const float fRange = xHeld.m_pxPhoton->m_fRange;
        MIREO_ASSERT( fRange > 0.0f, "Range is <= zero!" );
        // The weight was taken at the centre, so the falloff is worked out again for this point.
        const float fFalloff = xHeld.m_pxPhoton->GetFalloff( xPoint );
        if ( fFalloff <= 0.0f )
            continue;

        xLight.m_xTotal += xHeld.m_pxPhoton->m_xColour * fFalloff;
        // At that moment the total is just this one photon. It has the greatest weight of those
        // that reach the point, though another may be brighter here.
        if ( !std::exchange( bFoundStrongest, true ) ) // they are sorted
            xLight.m_xStrongest = xLight.m_xTotal;
    }
}

bool Mireo_LightingSolution::SphereTouchesBox( const Mireo_AABB& xBox, const Mireo_Photon& xPhoton, float fRadius )
{
    // A cube stands for the sphere, so a box near one of its corners can pass although it is out
    // of range.
    return xPhoton.GetCube( fRadius ).Overlaps( xBox );
}

void Mireo_LightingSolution::Init( bool bWantsStatic, bool bWantsDynamic )
{
    m_bWantsStatic = bWantsStatic;
    m_bWantsDynamic = bWantsDynamic;
    Invalidate();
}

void Mireo_LightingSolution::Invalidate()
{
    m_uStaticGeneration = 0;
    m_bDynamicValid = false;
}

void Mireo_LightingSolution::Apply() const
{
    ClearCurrent();
    if ( HasStaticPart() )
    {
        // The whole array is copied below; the count says how much of it holds.
        s_xCurrentSolution.m_uCount = std::min( m_uNumberOfStaticPhotons, m_uMaxNumberOfPhotons );
        s_xCurrentSolution.m_fLightScale = m_fLightScale;
        std::ranges::copy( m_axStaticPhotons, s_xCurrentSolution.m_axPhotons );
    }
    // Without a restart, so that the static photons and their light scale stay.
    if ( m_bDynamicValid )
        Compute( m_xBox, m_xCentre, false, true, m_uMaxNumberOfPhotons, false );
}

void Mireo_LightingSolution::Update( const Mireo_AABB& xBox, const Mireo_Vector_3& xCentre, bool bStatic, bool bDynamic,
                                     uint32_t uMaxNumberOfPhotons )
{
    MIREO_ASSERT( uMaxNumberOfPhotons <= MIREO_LIGHTING_SOLUTION_MAX_PHOTON, "" );
    m_uMaxNumberOfPhotons = std::min( uMaxNumberOfPhotons, MIREO_LIGHTING_SOLUTION_MAX_PHOTON );
    m_xBox = xBox;
    m_xCentre = xCentre;

    // The static part isn't computed again for a new box or centre while its generation is
    // current; Invalidate forces that.
    if ( !bStatic )
        Invalidate();
    else if ( m_bWantsStatic && !HasStaticPart() )
        KeepStaticPart();
    // After Invalidate, which would clear it.
    m_bDynamicValid = bDynamic && m_bWantsDynamic;
    Apply();

    // What the caller wants but this object doesn't keep is added for this once; a later Apply
    // won't bring it back.
    const bool bStaticMissing = bStatic && !m_bWantsStatic;
    const bool bDynamicMissing = bDynamic && !m_bWantsDynamic;
    if ( bStaticMissing || bDynamicMissing )
        Compute( xBox, xCentre, bStaticMissing, bDynamicMissing, m_uMaxNumberOfPhotons, false );
}

bool Mireo_LightingSolution::HasStaticPart() const
{
    // The kept photons are pointers into the static storage, so they are used only while its
    // generation is the one they were taken from.
    return m_uStaticGeneration == Mireo_Photon::s_uStaticGeneration;
}

void Mireo_LightingSolution::KeepStaticPart()
{
    // Kept up to the full limit, not the caller's, so that a later call with a higher one finds
    // enough. Apply makes the cut.
    Compute( m_xBox, m_xCentre, true, false, MIREO_LIGHTING_SOLUTION_MAX_PHOTON );
    std::ranges::copy( GetPhotons(), m_axStaticPhotons );
    m_uNumberOfStaticPhotons = s_xCurrentSolution.m_uCount;
    m_fLightScale = GetLightScale();
    m_uStaticGeneration = Mireo_Photon::s_uStaticGeneration;
}
