// Counts what a program takes from the heap. Included by one file of the program: it replaces `new`.
#pragma once

#include <cstddef>
#include <cstdlib>
#include <new>

static thread_local std::size_t allocations = 0;

// Inlined, they look mismatched to the compiler.
[[gnu::noinline]] void* operator new(std::size_t size)
{
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    std::abort();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
