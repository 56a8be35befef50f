#pragma once

#include <functional>
#include <string>
#include <vector>

#include <sys/types.h>

// Starts a program that the build has put beside this one. It can't outlive this one, however that ends. In its process the
// function runs first.
pid_t Test_StartProgram(
    const std::string& xName, std::vector<std::string> axArguments, const std::function<void()>& fnPrepare = [] {} );
