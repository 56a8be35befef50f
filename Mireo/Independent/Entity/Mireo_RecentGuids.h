#pragma once

// A set of GUIDs that forgets each of them between 5 and 10 seconds after it was last added.

#include <cstdint>
#include <vector>

class Mireo_RecentGuids
{
public:
    void Reset();
    void Update( float fSeconds );

    void Add( uint32_t uGuid );
    bool Contains( uint32_t uGuid ) const;

private:
    std::vector<uint32_t> m_auNewer, m_auOlder; // each sorted
    float m_fNewerAge = 0.0f;                   // seconds
};
