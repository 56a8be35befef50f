#pragma once

// The server half of a particle generator that the level's logic starts and stops. One whose template loops starts by itself
// whenever it is active.

#include "Core/Mireo_HashedList.h"
#include "Entity/Object/Mireo_ServerEntity_Effect.h"

class Mireo_ServerEntity_Extended_Particle_Generator : public Mireo_ServerEntity_Effect
{
public:
    static inline Mireo_HashedList<Mireo_ServerEntity_Extended_Particle_Generator> s_xGeneratorList;

    explicit Mireo_ServerEntity_Extended_Particle_Generator( uint32_t uGuid, bool bActive = true );
    ~Mireo_ServerEntity_Extended_Particle_Generator() override;

    void ReadChunk( Mireo_RecordCursor& xRecord ) override;

    void Process() override;
    void RepeatToClients() override;

    void OnTriggered() override;
    void OnUntriggered() override;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    void Send( Command eCommand ) const;
    bool Loops() const;
};
