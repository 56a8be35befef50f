#pragma once

class Tovak_PlayerEntity;

// The first local player, in play and with a body. A failure when nobody plays.
Tovak_PlayerEntity& Driver_GetPlayer();
