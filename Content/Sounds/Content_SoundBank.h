#pragma once

class Content_Output;

// Those that levels play.
enum Content_LevelSound
{
    CONTENT_SOUND_BELL = 6600,
    CONTENT_SOUND_STREAM, // a loop
    CONTENT_SOUND_CROW,
    CONTENT_SOUND_DOG,
    CONTENT_SOUND_WIRELESS,
    CONTENT_SOUND_VANE, // it creaks
    CONTENT_SOUND_SAW,  // a loop
    CONTENT_SOUND_THUNDER,
    CONTENT_SOUND_LAST_THUNDER = CONTENT_SOUND_THUNDER + 2,

    CONTENT_SOUND_FIRST_BY_RADIO = 6700, // Content_FindRadioSound finds them
};

// The sounds that the game has loaded at all times, under the ids by which it plays them.
void Content_WriteSoundBank( Content_Output& xOutput );
