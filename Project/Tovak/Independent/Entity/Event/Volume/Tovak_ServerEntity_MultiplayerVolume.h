#pragma once

// A zone of a network game, which the rules ask about and the map shows. Every machine builds those of the level; one that is
// made at run time exists only where it was made.

#include "Core/Mireo_HashedList.h"
#include "Entity/Event/Volume/Tovak_OrientedVolume.h"
#include "Entity/Mireo_ServerEntity.h"

class Tovak_ServerEntity_MultiplayerVolume : public virtual Mireo_ServerEntity
{
public:
    static constexpr int KIND_GUARD_ZONE = 1;
    static constexpr int KIND_ESCAPE_ZONE = 3;

    explicit Tovak_ServerEntity_MultiplayerVolume( uint32_t uGuid );
    ~Tovak_ServerEntity_MultiplayerVolume() override;
    static Tovak_ServerEntity_MultiplayerVolume* Create( const Mireo_AABB& xBox, int iKind ); // on any machine

    static void CreateDefaultGuardZone(); // for a level without zones: around the places where the bodyguards enter

    static inline Mireo_HashedList<Tovak_ServerEntity_MultiplayerVolume, 1> s_xVolumeList;

    static bool IsInsideZone( const Mireo_Vector_3& xPosition, int iKind );

    Tovak_OrientedVolume m_xVolume;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override { m_xVolume.Fields( xRecord ); }
};

using Tovak_ServerEntity_AreaVolume = Tovak_ServerEntity_MultiplayerVolume;
