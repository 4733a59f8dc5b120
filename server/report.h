#pragma once

#include <string>

// Writes a line to the server's log, from any thread. A line that comes again and again is written once in ten minutes.
void report(const std::string& line);
