#pragma once

// What the assertion handler has reported so far, for tests and the driver. Any thread may call.

#include <string>
#include <vector>

struct Mireo_Report
{
    const char* m_szFile;
    int m_iLine;
    const char* m_szExpression;
    std::string m_xMessage;
    bool* m_pbFired; // the place's once flag
};

class Mireo_Reports
{
public:
    static void AddFailure( Mireo_Report xReport );

    static std::vector<Mireo_Report> GetFailures(); // failed checks, oldest first

    // Forgets the failures, and lets their places report again.
    static void Clear();
};
