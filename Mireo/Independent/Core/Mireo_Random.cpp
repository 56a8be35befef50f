#include "Core/Mireo_Random.h"

namespace
{
class Mireo_RandomGenerator
{
public:
    constexpr explicit Mireo_RandomGenerator( uint32_t uSeed = 0 ) : m_uLast( ~uSeed ), m_uSum( uSeed ) {}

    uint32_t Next()
    {
        const int32_t iUpperHalf = static_cast<int32_t>( m_uLast ) >> 16; // with its sign
        m_uLast = ( m_uLast << 16 ) + static_cast<uint32_t>( iUpperHalf ) + m_uSum;
        m_uSum += m_uLast;
        return m_uLast;
    }

private:
    uint32_t m_uLast;
    uint32_t m_uSum;
};

constinit Mireo_RandomGenerator s_xMainGenerator;
constinit Mireo_RandomGenerator s_xSecondaryGenerator;
}

void Mireo_Random::Initialise( uint32_t uSeed )
{
    s_xMainGenerator = s_xSecondaryGenerator = Mireo_RandomGenerator( uSeed );
}

uint32_t Mireo_Random::GetValue()
{
    return s_xMainGenerator.Next();
}

void Mireo_Random::SeedSecondary( uint32_t uSeed )
{
    s_xSecondaryGenerator = Mireo_RandomGenerator( uSeed );
}

uint32_t Mireo_Random::GetSecondaryValue()
{
    return s_xSecondaryGenerator.Next();
}
