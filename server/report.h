#pragma once

#include <string>

// Tells whoever runs the server, from any thread. What goes on and on is told once in ten minutes.
void report(const std::string& line);
