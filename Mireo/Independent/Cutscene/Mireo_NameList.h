#pragma once

// Names that a cutscene's objects refer to by index, so an index stays as long as its name does.

#include <string>
#include <string_view>
#include <vector>

class Mireo_RecordCursor;

inline constexpr int MIREO_NO_NAME = -1;

class Mireo_NameList
{
public:
    const std::string& GetName( int iIndex ) const; // empty without one
    int AddName( std::string_view xName );          // MIREO_NO_NAME for an empty one
    void SetName( int iIndex, std::string_view xName );
    void RemoveName( int iIndex );

    // For an index that came from a file: one that is outside of the list is reported and becomes MIREO_NO_NAME.
    void CheckIndex( int& iIndex ) const;

    void Fields( Mireo_RecordCursor& xRecord );

private:
    std::vector<std::string> m_axNames; // a free one is empty
};
