#pragma once

// Writes the sample game. The work is a table of jobs (Content_Jobs.cpp) that run side by side, so a job shares nothing with the
// others, uses none of the engine's global systems, and takes all chance from Content_Noise.h: then its files are the same bytes
// in every run.

#include <filesystem>
#include <span>
#include <string>
#include <vector>

class Content_Output;

struct Content_Job
{
    const char* m_szName;
    void ( *m_pfnWrite )( Content_Output& xOutput );
};

std::span<const Content_Job> Content_GetJobs();

// Runs the jobs, and gives what went wrong, failed checks included: nothing when every file was written.
std::vector<std::string> Content_WriteGame( std::span<const Content_Job> axJobs, const std::filesystem::path& xTextFolder,
                                            const std::filesystem::path& xGameFolder );
