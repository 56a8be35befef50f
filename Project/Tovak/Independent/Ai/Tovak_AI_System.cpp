#include "Ai/Tovak_AI_System.h"

#include "Ai/Tovak_AI_Cover.h"
#include "Ai/Tovak_AI_Memory.h"
#include "Ai/Tovak_AI_Movement.h"
#include "Ai/Tovak_AI_Vision.h"
#include "Ai/Tovak_AI_WeaponSelection.h"
#include "Core/Mireo_Assert.h"
#include "Game/Tovak_Difficulty_Options.h"
#include "Game/Tovak_Game_Mode.h"
#include "LoadAndSave/Tovak_SizedRecord.h"

Tovak_AI_System::Tovak_AI_System( uint32_t uOwnerGuid, Kind eKind )
    : m_uOwnerGuid( uOwnerGuid ), m_pxMemory( std::make_unique<Tovak_AI_Memory>( *this ) ),
      m_pxVision( std::make_unique<Tovak_AI_Vision>( *this ) )
{
    if ( eKind != ON_FOOT )
        return;
    m_pxMovement = std::make_unique<Tovak_AI_Movement>( *this );
    m_pxCover = std::make_unique<Tovak_AI_Cover>( *this );
    m_pxWeaponSelection = std::make_unique<Tovak_AI_WeaponSelection>( *this );
}

Tovak_AI_System::~Tovak_AI_System() = default;

void Tovak_AI_System::Fields( Mireo_RecordCursor& xRecord )
{
    const bool bKnown =
        Tovak_SizedRecord( xRecord, 1, [this]( Mireo_RecordCursor& xPart ) { xPart.Field( m_xTarget, m_xThreatDirection ); } );
    MIREO_ASSERT( bKnown || xRecord.HasFailed(), "Unrecognised chunk version in AI System" );
}

int Tovak_AI_System::GetDifficulty()
{
    const Tovak_Difficulty_Options* const pxOptions = Tovak_Game_Mode::GetDifficultyOptions();
    return pxOptions ? pxOptions->m_iAILevel : -1;
}

bool Tovak_AI_System::IsMoving() const
{
    return m_pxMovement && m_pxMovement->IsMoving();
}

bool Tovak_AI_System::WantsNoHitReaction() const
{
    return m_pxCover && m_pxCover->IsHeld();
}

void Tovak_AI_System::UpdateMood()
{
    MIREO_PENDING( "update the mood" );
}

void Tovak_AI_System::BeforeWeaponUpdate()
{
    MIREO_PENDING( "point the muzzle" );
}

void Tovak_AI_System::UpdateWeaponSelection()
{
    MIREO_PENDING( "select a weapon" );
}

void Tovak_AI_System::UpdateFidget()
{
    MIREO_PENDING( "fidget" );
}

void Tovak_AI_System::Update()
{
    MIREO_PENDING( "age the memory" );
}

void Tovak_AI_System::UpdateSenses()
{
    MIREO_PENDING( "see and hear" );
}

void Tovak_AI_System::UpdateIdle()
{
    MIREO_PENDING( "patrol" );
}

void Tovak_AI_System::ResetMemory()
{
    MIREO_PENDING( "forget everything" );
}

void Tovak_AI_System::SetThreatDirection( const Mireo_Vector_3& )
{
    MIREO_PENDING( "note the threat" );
}

uint32_t Tovak_AI_System::GetTargetGuid() const
{
    MIREO_PENDING( "tell the target" );
    return MIREO_GUID_UNREGISTERED;
}

bool Tovak_AI_System::IsFriendInLineOfFire( const Mireo_Vector_3&, uint32_t ) const
{
    return MIREO_PENDING( "look for friends in the line of fire" );
}
