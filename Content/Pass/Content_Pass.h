#pragma once

// The pass at noon in winter: a valley that a column must come down, and a ledge high above it. The last mission plays here, and
// so do matches.

class Content_Output;

void Content_WritePass( Content_Output& xOutput );
