#pragma once

// What is seen of a crater; its first update makes it. It appears in a cloud of dust.

#include "Entity/Static/Tovak_ClientEntity_StaticObject.h"

class Tovak_ClientEntity_Crater : public Tovak_ClientEntity_StaticObject
{
public:
    Tovak_ClientEntity_Crater();
    static void Create( const Mireo_Message* pxMessage ) { ( new Tovak_ClientEntity_Crater )->Start( pxMessage ); }

protected:
    void OnShow() override;
};
