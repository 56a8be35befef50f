/*
 * Every director enters itself in one shared list when it is made and leaves it when it is
 * destroyed, and UpdateAll runs Process through that list. The rest is common ground for the
 * derived directors: saving their state and an actor's puppet instructions, and leading a human to
 * a place.
 */
#include "Director/Tovak_Director.h"

#include "Animation/Tovak_Animation_Table.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Director/Tovak_PuppetStruct.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_Human.h"
#include "LoadAndSave/Tovak_SizedRecord.h"

#include <vector>

namespace
{
constexpr uint32_t DIRECTOR_RECORD_OLDEST_VERSION = 2, DIRECTOR_RECORD_VERSION = 2;
constexpr float DIRECTOR_TURNING_DISTANCE = 1.6f; // metres: a little before he counts as having arrived

// The list doesn't own them; each pointer is good only because the destructor takes it out.
std::vector<Tovak_Director*> s_apxDirectors;
}

Tovak_Director::Tovak_Director( uint32_t uOwnerGuid ) : m_uOwnerGuid( uOwnerGuid )
{
    s_apxDirectors.push_back( this );
}

Tovak_Director::~Tovak_Director()
{
    std::erase( s_apxDirectors, this );
}

void Tovak_Director::Fields( Mireo_RecordCursor& xRecord )
{
    const auto fnFields = [this]( Mireo_RecordCursor& xPart, uint32_t /*uVersion*/ ) { StateFields( xPart ); };
    const bool bKnown = Tovak_SizedRecord( xRecord, DIRECTOR_RECORD_OLDEST_VERSION, DIRECTOR_RECORD_VERSION, fnFields );
    MIREO_ASSERT( bKnown || xRecord.HasFailed(), "Unrecognised chunk version in director" );
}

void Tovak_Director::InitActorLink( PuppetStruct& xLink )
{
    xLink = {};
    // Set apart from the line above, so that no flags remain whatever default PuppetStruct gives
    // them.
    xLink.m_uFlags = 0;
}

void Tovak_Director::ActorLinkFields( Mireo_RecordCursor& xRecord, PuppetStruct& xLink )
{
    // The animation is saved as a hash, so a record doesn't depend on its number in the table.
    // When reading, Field overwrites this value and the hash is turned back into an animation.
    uint32_t uAnimHash = Tovak_Animation_Table::GetAnimHash( xLink.m_eAnim );
    xRecord.Field( xLink.m_xPosition, xLink.m_xOrientation, uAnimHash, xLink.m_uFlags );
    if ( xRecord.IsReading() )
        xLink.m_eAnim = Tovak_Animation_Table::GetAnimFromHash( uAnimHash );
}

void Tovak_Director::UpdateAll()
{
    // By index: a director may make an entity that has one.
    for ( size_t uDirector = 0; uDirector < s_apxDirectors.size(); ++uDirector )
        s_apxDirectors[uDirector]->Process();
}

PuppetStruct Tovak_Director::MakeApproach( const Mireo_Vector_3& xPlace, const Mireo_Vector_3& xFacing, uint32_t uMoreFlags )
{
    return { .m_xPosition = xPlace,
             .m_xOrientation = Mireo_Platform_Maths::MatrixFromDirection( xFacing.Horizontal() ),
             .m_uFlags =
                 TOVAK_PUPPET_USE_POSITION | TOVAK_PUPPET_ALLOW_ORIENTATION_CONTROL | TOVAK_PUPPET_EMPTY_HANDS | uMoreFlags };
}

void Tovak_Director::SteerApproach( const Tovak_ServerEntity_Human& xHuman, PuppetStruct& xInstructions )
{
    // Once the flags are swapped below, this test fails in later frames. Without it the XOR would
    // swap them back.
    if ( !xInstructions.HasFlag( TOVAK_PUPPET_USE_POSITION ) || !xInstructions.HasFlag( TOVAK_PUPPET_ALLOW_ORIENTATION_CONTROL ) )
        return;

    // Height is left out: at 1.5 metres a soldier begins to turn, at 1.7 he still looks where he
    // goes. A player gets the final facing at any distance. The XOR counts on USE_ORIENTATION not
    // being set yet.
    if ( xHuman.IsPlayer() ||
         ( xInstructions.m_xPosition - xHuman.GetPosition() ).Horizontal().Magnitude() < DIRECTOR_TURNING_DISTANCE )
        xInstructions.m_uFlags ^= TOVAK_PUPPET_ALLOW_ORIENTATION_CONTROL | TOVAK_PUPPET_USE_ORIENTATION;
}
