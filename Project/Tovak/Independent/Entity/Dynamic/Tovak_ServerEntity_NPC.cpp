/*
 * Gives the object the NPC class number when it is built; the other members hand MIREO_PENDING a
 * label that starts with "npc: " and return, where they have a result, what it yields.
 */
#include "Entity/Dynamic/Tovak_ServerEntity_NPC.h"

#include "Entity/Tovak_EntityClass.h"

Tovak_ServerEntity_NPC::Tovak_ServerEntity_NPC()
{
    // Assigned in the body, after the base constructors: it replaces what they may have set, and
    // they cannot see it yet.
    m_usClassification = TovakEntityClass_NPC;
}

// Defaulted here and not inside the class, so the code that destroys the members is generated in
// this file.
Tovak_ServerEntity_NPC::~Tovak_ServerEntity_NPC() = default;

void Tovak_ServerEntity_NPC::Process()
{
    MIREO_PENDING( "npc: Process" );
}

bool Tovak_ServerEntity_NPC::HandleMessage( const Mireo_Message* )
{
    // This takes a pointer, which may be null, while HandleGoalMessage takes a reference and needs
    // a real message.
    return MIREO_PENDING( "npc: HandleMessage" );
}

bool Tovak_ServerEntity_NPC::HandleGoalMessage( const Mireo_Message& )
{
    return MIREO_PENDING( "npc: HandleGoalMessage" );
}

void Tovak_ServerEntity_NPC::ApplyDamage( const Tovak_ImpactData&, uint32_t )
{
    MIREO_PENDING( "npc: ApplyDamage" );
}

void Tovak_ServerEntity_NPC::Kill()
{
    MIREO_PENDING( "npc: Kill" );
}

bool Tovak_ServerEntity_NPC::HandleImpactWhileDead( const Tovak_ImpactData&, const Mireo_Vector_3& ) const
{
    return MIREO_PENDING( "npc: HandleImpactWhileDead" );
}

Tovak_Weapon_System* Tovak_ServerEntity_NPC::GetWeaponSystem() const
{
    return MIREO_PENDING( "npc: GetWeaponSystem" );
}

Tovak_AI_System* Tovak_ServerEntity_NPC::GetAISystem() const
{
    return MIREO_PENDING( "npc: GetAISystem" );
}

Tovak_AI_TargetSelection* Tovak_ServerEntity_NPC::GetAIObject() const
{
    return MIREO_PENDING( "npc: GetAIObject" );
}

Tovak_Director* Tovak_ServerEntity_NPC::GetDirector() const
{
    return MIREO_PENDING( "npc: GetDirector" );
}

bool Tovak_ServerEntity_NPC::IsDirectorBusy() const
{
    return MIREO_PENDING( "npc: IsDirectorBusy" );
}

bool Tovak_ServerEntity_NPC::CanReactToHit() const
{
    return MIREO_PENDING( "npc: CanReactToHit" );
}

bool Tovak_ServerEntity_NPC::IsReactiveBone( int )
{
    return MIREO_PENDING( "npc: IsReactiveBone" );
}

void Tovak_ServerEntity_NPC::Fields( Mireo_RecordCursor& )
{
    // Leaves the cursor where it was.
    MIREO_PENDING( "npc: Fields" );
}
