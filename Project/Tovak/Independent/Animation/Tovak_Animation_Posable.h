#pragma once

// A body whose bones are set one by one.

class Tovak_Animation_Posable
{
public:
    static void ClearCachedHierarchy(); // whenever the hierarchies are reset
};
