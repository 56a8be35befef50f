/*
 * Gives a mission its sounds: a soundscape of placed sounds, a wireless that an event switches
 * off, and music that follows the fight. The functions run while the mission is being set up and
 * leave behind phonons, entities and rules; what happens later hangs on the events handed in.
 */
#include "Village/Content_VillageSounds.h"

#include "Entity/Event/Mireo_ServerEntity_MusicTrigger.h"
#include "Entity/Event/Mireo_ServerEntity_SoundController.h"
#include "Levels/Content_FightMusic.h"
#include "Sounds/Content_Ambience.h"
#include "Sounds/Content_SoundBank.h"

namespace
{
void VillageSounds_AddAnimal( Content_Mission& x, int iSoundID, const Content_Spot& xSpot, float fRange, float fMeanPause )
{
    Mireo_PhononSettings& xAnimal = x.m_xSoundscape.AddPhonon( iSoundID, x.Point( xSpot ), 6, fRange );
    // The pause varies by half either way: a mean of 26 for the crow gives 13 to 39.
    xAnimal.m_fMinInterval = fMeanPause / 2;
    xAnimal.m_fMaxInterval = fMeanPause * 3 / 2;
    xAnimal.m_fMinVolume = 0.6f;
    xAnimal.m_fMinPitch = 0.92f;
    xAnimal.m_fMaxPitch = 1.08f;
}
}

void Content_AddVillageAmbience( Content_Mission& x )
{
    constexpr float THROUGH_THE_DOOR = 2;
    x.AddAmbience( CONTENT_AMBIENCE_MORNING, THROUGH_THE_DOOR );
    x.m_xSoundscape.AddPhonon( CONTENT_SOUND_STREAM, x.Point( { 0, -30 } ), 5, 32 );
    VillageSounds_AddAnimal( x, CONTENT_SOUND_CROW, { 2, 18, 22 }, 110, 26 );
    VillageSounds_AddAnimal( x, CONTENT_SOUND_DOG, { -40, 35 }, 140, 40 );

    // They fly up, once, from the field by the way out.
    Mireo_PhononSettings& xStartled = x.m_xSoundscape.AddPhonon( CONTENT_SOUND_CROW, x.Point( { 42, 2 }, 3 ), 12, 16 );
    xStartled.m_bRepeat = false;
    xStartled.m_fInitialDelay = 1;
}

void Content_AddVillageWireless( Content_Mission& x, Content_Mission::Event xSwitchedOff )
{
    Mireo_PhononSettings& xWireless = x.m_xSoundscape.AddPhonon( CONTENT_SOUND_WIRELESS, x.Point( { -18, 8 }, 1 ), 2, 16 );
    xWireless.m_bOcclusion = true;
    // The controller finds its phonon by m_uGuid, so the sound has to be added first.
    x.When( xSwitchedOff, { x.Deactivate( x.Add<Mireo_ServerEntity_SoundController>( "wireless", xWireless.m_uGuid, true ) ) } );
}

void Content_AddVillageMusic( Content_Mission& x, Content_Mission::Event xBeginning, Content_Mission::Event xTension,
                              const std::vector<Content_Mission::Event>& axFights, Content_Mission::Event xPeace )
{
    constexpr int MIST_TRACK = 2;
    auto& xOpening = x.Add<Mireo_ServerEntity_MusicTrigger>( "", true );
    xOpening.m_iTrack = MIST_TRACK;
    xOpening.m_bLoop = false;
    x.When( x.After( xBeginning, 1 ), { x.Trigger( xOpening ) } );

    const Content_Mission::Event xUnderFire = Content_AddFightMusic( x, axFights );
    // Tension counts if it comes before both the first shots and the first fight. axFights must
    // not be empty, since front() needs an element.
    Content_AddTenseMusic( x, x.Before( x.Before( xTension, xUnderFire ), axFights.front() ) ); // in a battle it would be a lull
    constexpr float CALL = 8; // for the objective: it ends the music, too, and sooner
    Content_EndFightMusic( x, x.After( xPeace, CALL ) );
}
