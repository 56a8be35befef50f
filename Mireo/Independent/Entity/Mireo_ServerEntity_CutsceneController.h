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
        FLAG_RESEND_START = 0x10, // in its next frame it sends its client half on from where it was
        FLAG_SKIP_INSTEAD = 0x20  // a start only sends the cutscene's messages
    };

    explicit Mireo_ServerEntity_CutsceneController( uint32_t uGuid, const char* szCutsceneName = "",
                                                    uint32_t uFlags = FLAG_START_CHECK );

    void Process() override;
    void Update() override {}
    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void WriteChunk( Mireo_RecordCursor& xRecord ) override;

    bool IsPlaying(); // asks the cutscene
    const std::string& GetCutsceneName() const { return m_xCutsceneName; }

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    std::string m_xCutsceneName;
    uint32_t m_uFlags;
    float m_fElapsed = 0.0f; // seconds
};
