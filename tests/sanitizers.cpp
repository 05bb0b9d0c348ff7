// What the address sanitizer needs to know of libraries that aren't ours.
#if __has_feature(address_sanitizer)

// Graphics drivers keep a little memory of every window. Their names are only known as long as they stay loaded.
extern "C" int dlclose(void*) { return 0; }
extern "C" const char* __lsan_default_suppressions() {
    return "leak:_dri.so\n"
           "leak:libEGL_mesa.so\n"
           "leak:libLLVM\n";
}

#endif
