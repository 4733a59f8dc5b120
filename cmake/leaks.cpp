// Part of every sanitized program. Ignores the memory that libraries lose, or keep until the program ends.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libdbus\n"
           "leak:libfontconfig\n"
           "leak:libEGL_mesa\n"
           "leak:libgallium\n"  // Mesa's drivers
           "leak:libSDL\n";
}
extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }

// Keeps drivers loaded: the memory that a driver has allocated would count as lost once it is unloaded.
extern "C" int dlclose(void*) { return 0; }
