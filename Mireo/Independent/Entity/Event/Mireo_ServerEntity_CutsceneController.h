#pragma once

// Lets a level's messages start and stop a cutscene by its name, and keeps in a save where it was. The client half plays it, on
// every machine.

#include "Entity/Mireo_ServerEntity.h"

#include <string>

class Mireo_Cutscene;

class Mireo_ServerEntity_CutsceneController : public Mireo_ServerEntity
{
public:
    enum Flags : uint32_t
    {
        FLAG_START_CHECK = 0x1, // in its first frame it starts a cutscene that asks for that
        FLAG_DISABLED = 0x2,
        FLAG_PLAYING = 0x8,
        FLAG_RESUME = 0x10,      // in its next frame, after a load, the cutscene goes on where it was
        FLAG_SKIP_INSTEAD = 0x20 // a start only sends the cutscene's messages
    };

    explicit Mireo_ServerEntity_CutsceneController( uint32_t uGuid, const char* szCutsceneName = "",
                                                    uint32_t uFlags = FLAG_START_CHECK );

    bool ResetForMultiplayer() override;

    void Process() override;
    void RepeatToClients() override;
    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void WriteChunk( Mireo_RecordCursor& xRecord ) override;

    const char* GetCutsceneName() const { return m_xCutsceneName.c_str(); }

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    void Start( bool bWithLevel, float fTime );
    void SendStart( bool bWithLevel, float fTime ) const;
    void Activate();
    void Deactivate();
    void UpdatePlaying();
    Mireo_Cutscene* FindCutscene() const; // null, with a report, when the level has none of that name
    uint16_t GetCutsceneIndex() const;

    std::string m_xCutsceneName;
    uint32_t m_uFlags;
    float m_fSavedTime = 0.0f; // seconds; where it was when the game was saved
};
