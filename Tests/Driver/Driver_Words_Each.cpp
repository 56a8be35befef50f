// A table of cases: the same lines for each of its rows.

#include "Driver/Driver.h"

#include <algorithm>

static void FillIn( std::string& xText, const std::string& xName, const std::string& xValue )
{
    for ( size_t uAt = 0; ( uAt = xText.find( xName, uAt ) ) != std::string::npos; uAt += xValue.size() )
        xText.replace( uAt, xName.size(), xValue );
}

DRIVER_WORD( "each", "<NAME> <NAME>...",
             "the lines up to `end` for each row of values that comes first, as `| 3 crate`; <NAME> stands for the row's value" )
{
    std::vector<std::string> axNames;
    while ( xArguments.HasMore() )
        axNames.push_back( xArguments.Word() );
    const Driver::Block axBlock = Driver::ReadBlock();
    const auto xLines = std::ranges::find_if( axBlock, []( const Driver::Line& x ) { return !x.m_xText.starts_with( '|' ); } );
    if ( xLines == axBlock.begin() )
        throw Driver_Failure( "it has no rows" );

    for ( const Driver::Line& xRow : std::span( axBlock.begin(), xLines ) )
    {
        Driver_Arguments xValues( xRow.m_xText.substr( 1 ) );
        Driver::Block axLines( xLines, axBlock.end() );
        for ( const std::string& xName : axNames )
        {
            const std::string xValue = xValues.Word();
            for ( Driver::Line& xLine : axLines )
                FillIn( xLine.m_xText, xName, xValue );
        }
        if ( xValues.HasMore() )
            throw Driver_Failure( "a row has more values than there are names" );
        Driver::RunBlock( axLines );
    }
}
