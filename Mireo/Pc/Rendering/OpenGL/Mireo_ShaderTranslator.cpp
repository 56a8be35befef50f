/*
 * Translates the text of a shader into the source of one GLSL function, a line at a time. The
 * first line with content picks the kind of shader and creates the translator; each later one is
 * cut into a name and operands, looked up in a table of patterns and appended as an assignment. On
 * the way the translator notes which registers and how many constants were named. The declarations
 * are written from those notes, so the function can only be put together after the last
 * instruction. A fault is kept in the translator and looked for after each line.
 */
#include "Rendering/OpenGL/Mireo_ShaderTranslator.h"

#include "Rendering/Direct3D8_Types.h"
#include "Rendering/OpenGL/Mireo_GL_VertexInput.h"

#include <algorithm>
#include <charconv>
#include <optional>
#include <set>
#include <vector>

namespace
{
using Text = std::string_view;

// The values are bits, so that an instruction can list both kinds while a translator holds one;
// AddInstruction tests them with a bitwise and.
enum Translator_Kind
{
    TRANSLATOR_VERTEX = 1,
    TRANSLATOR_PIXEL = 2,
    TRANSLATOR_BOTH = TRANSLATOR_VERTEX | TRANSLATOR_PIXEL,
};

struct Translator_Instruction
{
    Text m_xName;
    int m_iKinds;
    // The destination is not counted, so a line must have one operand more than this.
    size_t m_uSources;
    Text m_xValue; // a vec4; $0, $1, $2 are the sources, and #1, #2, #3 the constants that follow source 1
    Text m_xMask;  // what it writes when the destination has none
};

// clang-format off
constexpr Translator_Instruction s_axTranslatorInstructions[] = {
    { "mov",  TRANSLATOR_BOTH,   1, "$0",                                                                   "xyzw" },
    { "add",  TRANSLATOR_BOTH,   2, "$0 + $1",                                                              "xyzw" },
    { "mul",  TRANSLATOR_BOTH,   2, "$0 * $1",                                                              "xyzw" },
    { "mad",  TRANSLATOR_BOTH,   3, "$0 * $1 + $2",                                                         "xyzw" },
    { "dp3",  TRANSLATOR_BOTH,   2, "vec4(dot($0.xyz, $1.xyz))",                                            "xyzw" },
    { "dp4",  TRANSLATOR_VERTEX, 2, "vec4(dot($0, $1))",                                                    "xyzw" },
    { "max",  TRANSLATOR_VERTEX, 2, "max($0, $1)",                                                          "xyzw" },
    { "min",  TRANSLATOR_VERTEX, 2, "min($0, $1)",                                                          "xyzw" },
    { "rsq",  TRANSLATOR_VERTEX, 1, "vec4(inversesqrt(max(abs($0.w), 1e-30)))",                             "xyzw" },
    { "frc",  TRANSLATOR_VERTEX, 1, "fract($0)",                                                            "xyzw" },
    { "m4x4", TRANSLATOR_VERTEX, 2, "vec4(dot($0, $1), dot($0, #1), dot($0, #2), dot($0, #3))",             "xyzw" },
    { "m4x3", TRANSLATOR_VERTEX, 2, "vec4(dot($0, $1), dot($0, #1), dot($0, #2), 0.0)",                     "xyz" },
    { "m3x3", TRANSLATOR_VERTEX, 2, "vec4(dot($0.xyz, $1.xyz), dot($0.xyz, #1.xyz), dot($0.xyz, #2.xyz), 0.0)", "xyz" },
};
// clang-format on

// Registers other than constants.
struct Translator_Registers
{
    Text m_xPrefix;
    int m_iCount; // 0: the prefix is the whole name
    Translator_Kind m_eKind;
    bool m_bReadable, m_bWritable;
};

// clang-format off
constexpr Translator_Registers s_axTranslatorRegisters[] = {
    { "v",    Mireo_GL_VertexLayout::MAX_INPUTS, TRANSLATOR_VERTEX, true,  false },
    { "r",    12,                                TRANSLATOR_VERTEX, true,  true },
    { "oPos", 0,                                 TRANSLATOR_VERTEX, false, true },
    { "oFog", 0,                                 TRANSLATOR_VERTEX, false, true },
    { "oD",   1,                                 TRANSLATOR_VERTEX, false, true },
    { "oT",   D3D_TEXTURE_STAGES,                TRANSLATOR_VERTEX, false, true },
    { "v",    1,                                 TRANSLATOR_PIXEL,  true,  false },
    { "r",    2,                                 TRANSLATOR_PIXEL,  true,  true },
    { "t",    D3D_TEXTURE_STAGES,                TRANSLATOR_PIXEL,  true,  true },
};
// clang-format on

constexpr Text TRANSLATOR_BLANKS = " \t\r";

// Takes the text up to the first of the separators away, and that separator with it.
Text Translator_TakeUntil( Text& xText, Text xSeparators )
{
    // Without a separator the whole text is taken, and the minimum below keeps remove_prefix
    // within it. "mov r0, v0" cut at blanks gives "mov" and leaves "r0, v0".
    const Text xTaken = xText.substr( 0, xText.find_first_of( xSeparators ) );
    xText.remove_prefix( std::min( xTaken.size() + 1, xText.size() ) );
    return xTaken;
}

// Leaves the text as it was when the prefix does not match, so that a caller can go on to try
// another.
bool Translator_TakePrefix( Text& xText, Text xPrefix )
{
    const bool bFound = xText.starts_with( xPrefix );
    xText.remove_prefix( bFound ? xPrefix.size() : 0 );
    return bFound;
}

Text Translator_StripLine( Text xLine )
{
    // npos is the largest size_t, so the minimum is the nearer comment mark, or the whole line
    // when there is none.
    xLine = xLine.substr( 0, std::min( xLine.find( ';' ), xLine.find( "//" ) ) );
    // For a line of nothing but blanks npos + 1 wraps to 0, which leaves it empty.
    xLine = xLine.substr( 0, xLine.find_last_not_of( TRANSLATOR_BLANKS ) + 1 );
    return xLine.substr( std::min( xLine.find_first_not_of( TRANSLATOR_BLANKS ), xLine.size() ) );
}

// Blanks are dropped inside an operand too, so "r0, c[a0.x + 3]" gives "r0" and "c[a0.x+3]", the
// spelling that WriteConstant expects. There is one operand more than there are commas: even an
// empty text gives one, which is empty.
std::vector<std::string> Translator_SplitOperands( Text xText )
{
    std::vector<std::string> axOperands( 1 );
    for ( const char cLetter : xText )
    {
        if ( cLetter == ',' )
            axOperands.emplace_back();
        else if ( TRANSLATOR_BLANKS.find( cLetter ) == Text::npos )
            axOperands.back() += cLetter;
    }
    return axOperands;
}

std::optional<int> Translator_ReadNumber( Text xText, int iLimit )
{
    // from_chars leaves the number alone when there are no digits or too many for an int, so -1
    // stays and is refused below. That also catches an empty text, whose end is reached at once. A
    // remainder, as in "3x", makes bWhole false.
    int iNumber = -1;
    const char* const pcEnd = xText.data() + xText.size();
    const bool bWhole = std::from_chars( xText.data(), pcEnd, iNumber ).ptr == pcEnd;
    return bWhole && iNumber >= 0 && iNumber < iLimit ? std::optional( iNumber ) : std::nullopt;
}

// AddSample writes this text and GetSampledStages searches for it, so both must go on using the
// one spelling.
std::string Translator_WriteSampleCall( int iStage )
{
    return "Sample" + std::to_string( iStage ) + "()";
}

// One translation. After a fault it runs on to the end of the line, and what it writes then is dropped.
class Translator
{
public:
    Translator( Translator_Kind eKind, bool bTrustIndices ) : m_eKind( eKind ), m_bTrustIndices( bTrustIndices ) {}

    void AddInstruction( Text xLine );
    std::string WriteFunction() const;
    const std::string& GetFault() const { return m_xFault; }

private:
    struct Operand
    {
        // A view into the operand it was split from, which must outlive it; AddInstruction holds
        // the strings until its line is done.
        Text m_xRegister;
        std::string m_xComponents; // in the letters xyzw; empty when none are named
    };

    // Keeps the first fault only. The empty string it returns lets a function that writes text end
    // with the fault in one statement.
    std::string Fail( Text xFault, Text xWhere );
    Operand SplitOperand( Text xOperand );
    std::string WriteRegister( Text xName, bool bWritten );
    std::string WriteConstant( Text xName, int iRow );
    std::string WriteSource( Text xOperand, int iRow );
    std::string WriteValue( const Translator_Instruction& xInstruction, const std::vector<std::string>& axOperands );
    std::string ApplyModifiers( Text xModifiers, std::string xValue );
    void AddSample( Text xRegister );
    void AddAssignment( Text xDestination, Text xUsualMask, const std::string& xValue );

    int GetConstantLimit() const
    {
        return m_eKind == TRANSLATOR_VERTEX ? D3D_VERTEX_SHADER_CONSTANTS : D3D_PIXEL_SHADER_CONSTANTS;
    }
    std::string GetConstantArray() const { return m_eKind == TRANSLATOR_VERTEX ? "vc" : "pc"; }

    Translator_Kind m_eKind;
    bool m_bTrustIndices;
    std::string m_xStatements;
    // A set, so that a register named many times is declared once.
    std::set<std::string> m_xRegistersUsed;
    int m_iConstantsUsed = 0; // only so many are declared: the driver copies them all for every draw
    std::string m_xFault;
};

std::string Translator::Fail( Text xFault, Text xWhere )
{
    if ( m_xFault.empty() )
        m_xFault.append( xFault ).append( " \"" ).append( xWhere ).append( "\"" );
    return {};
}

Translator::Operand Translator::SplitOperand( Text xOperand )
{
    // The search starts behind a bracket because a0.x has a dot of its own: "c[a0.x+3].y" splits
    // into "c[a0.x+3]" and "y".
    const size_t uDot = xOperand.find( '.', xOperand.find( ']' ) + 1 ); // from the start when there is no bracket
    Operand xSplit = { xOperand.substr( 0, uDot ), {} };
    if ( uDot == Text::npos )
        return xSplit;

    // The colour letters stand four places behind their counterparts, so the remainder by 4 maps
    // them: "bgr" has the places 6, 5 and 4, which give 2, 1 and 0, or "zyx".
    constexpr Text xLetters = "xyzwrgba";
    const Text xNamed = xOperand.substr( uDot + 1 );
    if ( xNamed.empty() || xNamed.size() > 4 || xNamed.find_first_not_of( xLetters ) != Text::npos )
        Fail( "bad components in", xOperand );
    else
        for ( const char cLetter : xNamed )
            xSplit.m_xComponents += xLetters[xLetters.find( cLetter ) % 4];
    return xSplit;
}

// Looks for a row that fits the kind, the prefix, the direction and the number, and notes the name
// for WriteFunction. The result is built from the number as read, so "r01" and "r1" are one
// register. A number out of range, such as r12 in a vertex shader, fits no row and ends in the
// fault.
std::string Translator::WriteRegister( Text xName, bool bWritten )
{
    for ( const Translator_Registers& xRegisters : s_axTranslatorRegisters )
    {
        Text xNumber = xName;
        if ( xRegisters.m_eKind != m_eKind || !Translator_TakePrefix( xNumber, xRegisters.m_xPrefix ) ||
             !( bWritten ? xRegisters.m_bWritable : xRegisters.m_bReadable ) )
            continue;
        if ( xRegisters.m_iCount == 0 && xNumber.empty() )
            return *m_xRegistersUsed.emplace( xName ).first;
        if ( const std::optional<int> oiNumber = Translator_ReadNumber( xNumber, xRegisters.m_iCount ) )
            return *m_xRegistersUsed.insert( std::string( xRegisters.m_xPrefix ) + std::to_string( *oiNumber ) ).first;
    }
    return Fail( bWritten ? "can't write to" : "can't read from", xName );
}

// cN, c[N], c[a0.x] or c[a0.x+N].
std::string Translator::WriteConstant( Text xName, int iRow )
{
    Text xIndex = xName.substr( 1 );
    bool bRelative = false;
    if ( xIndex.starts_with( '[' ) && xIndex.ends_with( ']' ) )
    {
        xIndex = xIndex.substr( 1, xIndex.size() - 2 );
        // Both relative forms then take the same path.
        if ( xIndex == "a0.x" )
            xIndex = "a0.x+0";
        // In a pixel shader the prefix stays in place, and the index is refused below as no
        // number.
        bRelative = m_eKind == TRANSLATOR_VERTEX && Translator_TakePrefix( xIndex, "a0.x+" );
    }
    // Lowering the limit by the row keeps the later rows of a matrix inside the constants. With c0
    // to c127, row 3 of a matrix at c124 is c127; at c125 the limit for that row is 125, and the
    // operand is refused.
    const std::optional<int> oiNumber = Translator_ReadNumber( xIndex, GetConstantLimit() - iRow );
    if ( !oiNumber )
        return Fail( "no such constant:", xName );

    const int iIndex = *oiNumber + iRow;
    // The value of a0 is known only when the shader runs, so a single relative index makes the
    // whole array count as used.
    m_iConstantsUsed = bRelative ? GetConstantLimit() : std::max( m_iConstantsUsed, iIndex + 1 );
    std::string xPlace = ( bRelative ? "a0 + " : "" ) + std::to_string( iIndex );
    // Where the indices are not trusted, the GLSL itself holds the sum within the array: c[a0.x+3]
    // becomes vc[clamp(a0 + 3, 0, 127)].
    if ( bRelative && !m_bTrustIndices )
        xPlace = "clamp(" + xPlace + ", 0, " + std::to_string( GetConstantLimit() - 1 ) + ")";
    return GetConstantArray() + "[" + xPlace + "]";
}

std::string Translator::WriteSource( Text xOperand, int iRow )
{
    const bool bNegated = Translator_TakePrefix( xOperand, "-" );
    auto [xRegister, xSwizzle] = SplitOperand( xOperand );
    const bool bConstant = xRegister.starts_with( 'c' );
    // Row 0 is the operand itself; a later row is the constant that many places further on, which
    // only constants offer.
    if ( iRow > 0 && !bConstant )
        return Fail( "a matrix must lie in constants, not in", xRegister );

    std::string xSource = bConstant ? WriteConstant( xRegister, iRow ) : WriteRegister( xRegister, false );
    if ( !xSwizzle.empty() )
    {
        // Fewer letters would make a shorter vector in GLSL, while the patterns need a vec4: ".xy"
        // becomes ".xyyy".
        xSwizzle.resize( 4, xSwizzle.back() );
        xSource += "." + xSwizzle;
    }
    return bNegated ? "(-" + xSource + ")" : xSource;
}

// The digits of the pattern index the operands unchecked, so AddInstruction must have compared
// their number first. Operand 0 is the destination, which makes $0 operand 1 and the matrix
// operand 2. "m4x4 oPos, v0, c4" reads vc[4] for $1, and vc[5], vc[6] and vc[7] for #1, #2 and #3.
std::string Translator::WriteValue( const Translator_Instruction& xInstruction, const std::vector<std::string>& axOperands )
{
    std::string xValue;
    const Text xPattern = xInstruction.m_xValue;
    for ( size_t u = 0; u < xPattern.size(); ++u )
    {
        if ( xPattern[u] == '$' )
            xValue += WriteSource( axOperands[1 + xPattern[++u] - '0'], 0 );
        else if ( xPattern[u] == '#' )
            xValue += WriteSource( axOperands[2], xPattern[++u] - '0' );
        else
            xValue += xPattern[u];
    }
    return xValue;
}

std::string Translator::ApplyModifiers( Text xModifiers, std::string xValue )
{
    if ( m_eKind == TRANSLATOR_PIXEL && Translator_TakePrefix( xModifiers, "_x2" ) )
        xValue = "2.0 * (" + xValue + ")";
    if ( m_eKind == TRANSLATOR_PIXEL && Translator_TakePrefix( xModifiers, "_sat" ) )
        xValue = "clamp(" + xValue + ", 0.0, 1.0)";
    return xModifiers.empty() ? xValue : Fail( "unknown modifier", xModifiers );
}

// The number of the destination is also the stage: "tex t2" gives "t2.xyzw = (Sample2()).xyzw;". A
// mask is refused, since "2.xy" does not read as a whole number.
void Translator::AddSample( Text xRegister )
{
    Text xNumber = xRegister;
    const auto oiStage =
        Translator_TakePrefix( xNumber, "t" ) ? Translator_ReadNumber( xNumber, D3D_TEXTURE_STAGES ) : std::nullopt;
    if ( oiStage )
        AddAssignment( xRegister, "xyzw", Translator_WriteSampleCall( *oiStage ) );
    else
        Fail( "can't sample into", xRegister );
}

void Translator::AddAssignment( Text xDestination, Text xUsualMask, const std::string& xValue )
{
    // a0 is an int in the GLSL and has no row in the register table, so it must be dealt with
    // before the usual path.
    if ( m_eKind == TRANSLATOR_VERTEX && xDestination == "a0.x" )
    {
        // floor rounds down where int alone would round towards zero: -0.5 gives -1, not 0.
        m_xStatements += "a0 = int(floor((" + xValue + ").x));\n";
        return;
    }

    auto [xRegister, xMask] = SplitOperand( xDestination );
    if ( xMask.empty() )
        xMask = xUsualMask;
    // GLSL allows no component twice on the left of an assignment, so a mask such as "xx" has to
    // be caught here.
    if ( std::set( xMask.begin(), xMask.end() ).size() != xMask.size() )
        Fail( "a component is written twice in", xDestination );
    // The same mask on both sides gives each component its own counterpart: "add r0.xz, v0, c1"
    // becomes "r0.xz = (v0 + vc[1]).xz;", and y and w keep their values.
    m_xStatements += WriteRegister( xRegister, true ) + "." + xMask + " = (" + xValue + ")." + xMask + ";\n";
}

void Translator::AddInstruction( Text xLine )
{
    const Text xWord = Translator_TakeUntil( xLine, TRANSLATOR_BLANKS );
    const std::vector<std::string> axOperands = Translator_SplitOperands( xLine );
    // tex has a destination but no source, so it does not fit the table.
    if ( m_eKind == TRANSLATOR_PIXEL && xWord == "tex" && axOperands.size() == 1 )
        return AddSample( axOperands[0] );

    // "mul_x2_sat" is looked up as "mul", and the rest, "_x2_sat", goes to ApplyModifiers.
    const Text xName = xWord.substr( 0, xWord.find( '_' ) );
    const auto* const pxInstruction = std::ranges::find( s_axTranslatorInstructions, xName, &Translator_Instruction::m_xName );
    if ( pxInstruction == std::end( s_axTranslatorInstructions ) || !( pxInstruction->m_iKinds & m_eKind ) )
        Fail( "unknown instruction", xWord );
    else if ( axOperands.size() != pxInstruction->m_uSources + 1 )
        Fail( "wrong number of operands for", xWord );
    else
        AddAssignment( axOperands[0], pxInstruction->m_xMask,
                       ApplyModifiers( xWord.substr( xName.size() ), WriteValue( *pxInstruction, axOperands ) ) );
}

std::string Translator::WriteFunction() const
{
    const bool bVertex = m_eKind == TRANSLATOR_VERTEX;
    std::string xGlobals;
    // oFog is a local, so that writes to it compile and go nowhere.
    std::string xLocals = bVertex ? "int a0 = 0;\nvec4 oFog;\n" : "vec4 v0 = diffuse;\n";
    if ( m_iConstantsUsed > 0 )
        // At least two: to some drivers an array of one is no array, and takes no more than one value.
        xGlobals += "uniform vec4 " + GetConstantArray() + "[" + std::to_string( std::max( m_iConstantsUsed, 2 ) ) + "];\n";
    for ( const std::string& xName : m_xRegistersUsed )
    {
        // The inputs of a vertex shader become globals: v3 gives "layout(location = 3) in vec4
        // v3;". Temporaries start at zero, because GLSL leaves a local without a value undefined.
        // The other outputs get no declaration, as the frame around the function has to supply
        // them.
        if ( xName[0] == 'v' && bVertex )
            xGlobals += "layout(location = " + xName.substr( 1 ) + ") in vec4 " + xName + ";\n";
        else if ( xName[0] == 't' || ( xName[0] == 'r' && xName != "r0" ) )
            xLocals += "vec4 " + xName + " = vec4(0.0);\n";
    }
    xLocals += "vec4 r0 = vec4(0.0);\n"; // a pixel shader's result, whether it is written or not

    if ( bVertex )
        return xGlobals + "void Run()\n{\n" + xLocals + m_xStatements + "}\n";
    return xGlobals + "vec4 Run()\n{\n" + xLocals + m_xStatements + "return clamp(r0, 0.0, 1.0);\n}\n";
}
}

bool Mireo_ShaderTranslator::Translate( std::string_view xText, bool bTrustIndices, std::string& xFunction, std::string& xError )
{
    xFunction.clear();
    xError.clear();

    std::optional<Translator> oxTranslator;
    // Blank lines and comments are counted too, so that the number in a fault matches the text.
    for ( int iLine = 1; !xText.empty(); ++iLine )
    {
        const Text xLine = Translator_StripLine( Translator_TakeUntil( xText, "\n" ) );
        if ( xLine.empty() )
            continue;

        // Only the first line with content can name the version; a second such line is an unknown
        // instruction.
        if ( oxTranslator )
            oxTranslator->AddInstruction( xLine );
        else if ( xLine == "vs.1.1" || xLine == "ps.1.1" )
            oxTranslator.emplace( xLine == "vs.1.1" ? TRANSLATOR_VERTEX : TRANSLATOR_PIXEL, bTrustIndices );

        const std::string xFault = oxTranslator ? oxTranslator->GetFault() : "vs.1.1 or ps.1.1 must come first";
        if ( !xFault.empty() )
        {
            // WriteFunction has not run yet, so a failed translation leaves xFunction empty.
            xError = "line " + std::to_string( iLine ) + ": " + xFault;
            return false;
        }
    }

    // Without a translator the text held nothing but blanks and comments. A version line alone
    // does translate.
    if ( oxTranslator )
        xFunction = oxTranslator->WriteFunction();
    else
        xError = "the text is empty";
    return oxTranslator.has_value();
}

// Searches the finished GLSL for the calls, so it needs no state from the translation. Calls for
// stages 0 and 2 give 1 | 4 = 5.
uint32_t Mireo_ShaderTranslator::GetSampledStages( std::string_view xFunction )
{
    uint32_t uStages = 0;
    for ( int iStage = 0; iStage < D3D_TEXTURE_STAGES; ++iStage )
        if ( xFunction.find( Translator_WriteSampleCall( iStage ) ) != Text::npos )
            uStages |= 1 << iStage;
    return uStages;
}
