// Part of every sanitized program: what libraries lose, or keep until the program ends, is no fault of ours.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libdbus\n"
           "leak:libfontconfig\n"
           "leak:libEGL_mesa\n"
           "leak:libgallium\n"  // Mesa's drivers
           "leak:libSDL\n";
}
extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }

// A driver that stays loaded still holds what it has allocated.
extern "C" int dlclose(void*) { return 0; }
