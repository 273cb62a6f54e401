// Graphics drivers keep some memory until the process ends. The leak check can only tell whose it is while they are
// loaded.
#ifdef __SANITIZE_ADDRESS__
extern "C" int dlclose(void*) { return 0; }
extern "C" const char* __lsan_default_suppressions() {
    return "leak:_dri.so\nleak:libgallium\nleak:libEGL\nleak:libGL\nleak:libdbus\n";
}
#endif
